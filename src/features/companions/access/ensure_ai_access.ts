import type { Errand } from '@/core/router/errand';
import { UserSessionService } from '@/core/services/user_session_service';
import { ToastService } from '@/kit/toast/toast_service';
import { aiAccess } from './ai_access';
import { showAIAccessDialog } from './ai_access_dialog';

/** Lets only those talk who may, and offers the others what they lack. Resolves to whether the person may. */
export async function ensureAIAccess(errand: Errand, message: string): Promise<boolean> {
  if (!UserSessionService.checkLogin()) return false;
  const isKnown = await errand.ask(() => aiAccess.refresh());
  if (isKnown === undefined) return false;
  if (!isKnown) {
    ToastService.error('AI 权益状态获取失败，请稍后重试');
    return false;
  }
  return aiAccess.state.access.has_access || showAIAccessDialog(message);
}
