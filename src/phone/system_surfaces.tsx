import type { SimulatedPhone } from '@/platform/page/phone';
import { GameMenu } from './game_menu';
import { SoftKeyboard } from './soft_keyboard';
import { SystemNotice } from './system_notice';
import { SystemQuestion } from './system_question';

/** What the phone's own system puts over the client. */
export const SystemSurfaces = ({ phone }: { phone: SimulatedPhone }) => (
  <>
    <GameMenu phone={phone} />
    <SoftKeyboard phone={phone} />
    <SystemNotice phone={phone} />
    <SystemQuestion phone={phone} />
  </>
);
