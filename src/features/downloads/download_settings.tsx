/*
 * Opens a sheet with the settings of the download queue. The sheet keeps no copy of its own: it
 * shows what `queue.settings` holds and sends each change to the queue as soon as it is made, so
 * there is no step for saving.
 */
import { ListOrdered, RefreshCw, Wifi } from 'lucide-react';
import { useStore } from '@/core/state/use_store';
import { Sheet, showSheet } from '@/kit/dialogs/sheet';
import { Row, Switch } from '@/kit/widgets/rows';
import { Stepper } from '@/kit/widgets/stepper';
import { phone } from '@/platform/phone';
import { DownloadQueueService } from '@/shared/downloads/download_queue_service';
import styles from './download_settings.module.css';

const { instance: queue } = DownloadQueueService;
/**
 * The upper end of the stepper for downloads at once; the queue itself is not told of this bound
 * here.
 */
const mostAtOnce = 3;

function DownloadSettings() {
  // Each control below passes only its own field to `queue.change`, so the other settings are not
  // named in the change.
  const { wifiOnly, autoDownload, maxConcurrent } = useStore(queue.settings);
  return (
    <Sheet title="下载设置">
      <div className={styles.rows}>
        {phone.tellsMobileData && (
          <Row
            icon={Wifi}
            hue="var(--calm)"
            title="仅WiFi下载"
            note="开启后仅在WiFi环境下自动下载"
            value={<Switch on={wifiOnly} label="仅WiFi下载" onChange={(on) => queue.change({ wifiOnly: on })} />}
          />
        )}
        <Row
          icon={RefreshCw}
          hue="var(--good)"
          title="自动下载"
          note="开启后应用启动时自动继续下载"
          value={<Switch on={autoDownload} label="自动下载" onChange={(on) => queue.change({ autoDownload: on })} />}
        />
        <Row
          icon={ListOrdered}
          hue="#9160e0"
          title="同时下载数"
          note={`当前: ${maxConcurrent} 个`}
          value={
            <Stepper
              value={maxConcurrent}
              most={mostAtOnce}
              onChange={(value) => queue.change({ maxConcurrent: value })}
            />
          }
        />
      </div>
    </Sheet>
  );
}

/** How the queue is worked on. */
export async function showDownloadSettings(): Promise<void> {
  // The settings are read before the sheet opens, so that the switches do not start from values
  // not yet loaded. If reading fails, no sheet appears and the caller gets the rejection.
  await queue.readSettings();
  showSheet('download_settings', () => <DownloadSettings />);
}
