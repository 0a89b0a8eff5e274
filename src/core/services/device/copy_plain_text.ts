import { phone } from '@/platform/phone';

/** False for an empty text, which leaves the clipboard as it is, and where the copy is refused. */
export async function copyPlainText(text: string): Promise<boolean> {
  if (text === '') return false;
  return phone.copy(text).then(
    () => true,
    () => false,
  );
}
