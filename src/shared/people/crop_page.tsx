/*
 * Shows a full page on which a picture is moved and zoomed behind a square, and resolves to the
 * chosen part. cropPicture opens the page and returns the result of its entry; the page closes
 * that entry with an area, or with nothing on cancel. The area is only measured here, and no
 * pixels are cut.
 */
import { useState } from 'react';
import Cropper from 'react-easy-crop';
import { type Entry, navigator } from '@/core/router/navigator';
import { fileAddress } from '@/platform/contract/files';
import type { PictureArea } from './avatar_image_processor';
import styles from './crop_page.module.css';

/** Lets the person choose a square of a picture; undefined when they go back. */
export const cropPicture = (path: string): Promise<PictureArea | undefined> =>
  navigator.open<PictureArea>({
    kind: 'page',
    name: 'crop',
    transition: 'slide_up',
    view: (entry) => <CropPage path={path} entry={entry as Entry<PictureArea>} />,
  }).result;

function CropPage({ path, entry }: { path: string; entry: Entry<PictureArea> }) {
  // Cropper is controlled: it reports moves and zooms, and the picture follows only because both
  // values are stored and passed back.
  const [crop, setCrop] = useState({ x: 0, y: 0 });
  const [zoom, setZoom] = useState(1);
  // Undefined until Cropper first reports an area, which keeps 完成 disabled, so finishing can't be
  // mistaken for cancelling. It holds the second value of onCropComplete, in pixels of the
  // picture; the first is in percent.
  const [area, setArea] = useState<PictureArea>();
  return (
    <div className={styles.page} data-theme="dark">
      <header className={styles.bar}>
        <button type="button" onClick={() => entry.close()}>
          取消
        </button>
        <h1>裁剪头像</h1>
        <button type="button" disabled={!area} onClick={() => entry.close(area)}>
          完成
        </button>
      </header>
      <div className={styles.room}>
        <div className={styles.square}>
          <Cropper
            image={fileAddress(path)}
            crop={crop}
            zoom={zoom}
            aspect={1}
            maxZoom={5}
            showGrid={false}
            onCropChange={setCrop}
            onZoomChange={setZoom}
            onCropComplete={(_, pixels) => setArea(pixels)}
            objectFit="cover"
            style={{ containerStyle: { overflow: 'visible' } }}
          />
        </div>
      </div>
      <p className={styles.hint}>拖动图片调整位置，双指缩放</p>
    </div>
  );
}
