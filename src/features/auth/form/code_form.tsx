/*
 * Draws the form for a code that was sent to a phone, for whichever page brings a CodeController.
 * Changes in the boxes go to enter, the form's submit to submit, and a wish for another code to
 * sendAgain. The boxes and the line below them get the same error and busy state.
 */
import { useStore } from '@/core/state/use_store';
import { LoginScene, type OtherWay } from '../login_scene';
import type { CodeController } from '../verify_code_page_controller';
import { CodeBoxes, SendAgain } from './fields';
import { spacedPhone } from './phone_number';

interface CodeFormProps {
  page: CodeController;
  /** Shown while the code is being checked. */
  checking: string;
  /**
   * Left out by the page that binds a phone.
   */
  others?: OtherWay[];
}

/** The page for a code that has been sent to a phone. */
export function CodeForm({ page, checking, others }: CodeFormProps) {
  const { phone, code, busy } = useStore(page);
  const error = page.errorOf('code');
  // The text for the busy time depends on the boxes: if they are empty, a code is being sent,
  // otherwise the one entered is being checked.
  return (
    <LoginScene
      title="输入验证码"
      note={
        <>
          已发送到 <b>+86 {spacedPhone(phone)}</b>
        </>
      }
      place={30}
      onSubmit={() => void page.submit()}
      otherwise="收不到验证码？"
      others={others}
    >
      <CodeBoxes value={code} error={error} busy={busy} onChange={(code) => page.enter(code)} />
      <SendAgain
        phone={phone}
        busy={busy}
        doing={code === '' ? '正在发送...' : checking}
        error={error}
        onSend={() => void page.sendAgain()}
      />
    </LoginScene>
  );
}
