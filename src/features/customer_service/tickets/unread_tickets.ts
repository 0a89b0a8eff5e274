import { UnreadCountService } from '@/core/services/unread_count_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { appLog } from '@/core/utils/log_service';

/** Brings the number of unread answers up to date, wherever it is shown. */
export async function syncTicketUnreadCount(): Promise<void> {
  if (!BlocObj.user.isLogin) return;
  await UnreadCountService.updateTicketCount().catch((error: unknown) => appLog(`刷新工单未读数失败: ${error}`));
}
