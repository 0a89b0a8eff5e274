import type { NotRemoved } from '@/kit/choosing/choice';
import { host } from '@/platform/host';

/** Removes downloads with their files; tells which of them are still there. */
export async function deleteDownloadTasks(ids: readonly string[]): Promise<NotRemoved<string> | undefined> {
  const left = await host.downloads.remove([...ids]);
  if (left.length === 0) return undefined;
  return { failure: `${left.length} 个文件无法删除`, removed: ids.filter((id) => !left.includes(id)) };
}
