import { Application } from '@/core/foundation/event_bus';
import { LiveIframePointerBlockEvent } from '@/core/foundation/events';
import { navigator } from '@/core/router/navigator';
import { AnnouncementService } from '@/core/services/advertising/announcement_service';
import type { Announcement } from '@/domain/models/announcement';

/** The system's notices that are due, one after the other. */
export const SystemNoticeDialog = {
  /** True when there was one. */
  async showIfAvailable(): Promise<boolean> {
    return (await SystemNoticeDialog.showSystemAnnouncements()) > 0;
  },

  /** Answers how many there were once the last has closed. */
  async showSystemAnnouncements(): Promise<number> {
    const due = AnnouncementService.instance.getSystemPopupAnnouncements();
    for (const notice of due) await SystemNoticeDialog.showAnnouncement(notice);
    return due.length;
  },

  async showAnnouncement(notice: Announcement): Promise<void> {
    const { openNotice } = await import('./notice_dialog');
    await navigator.untilSmall();
    Application.eventBus.fire(new LiveIframePointerBlockEvent());
    await openNotice(notice).result;
    Application.eventBus.fire(new LiveIframePointerBlockEvent());
  },
};
