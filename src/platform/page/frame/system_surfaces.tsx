import type { SimulatedPhone } from '../phone';
import { GameMenu } from './game_menu';
import { OpenedNotice } from './opened_notice';
import { SoftKeyboard } from './soft_keyboard';
import { SystemQuestion } from './system_question';

/** What the phone's own system puts over the client. */
export const SystemSurfaces = ({ phone }: { phone: SimulatedPhone }) => (
  <>
    <GameMenu phone={phone} />
    <SoftKeyboard phone={phone} />
    <OpenedNotice phone={phone} />
    <SystemQuestion phone={phone} />
  </>
);
