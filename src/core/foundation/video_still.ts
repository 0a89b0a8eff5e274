import { fileAddress } from '@/platform/contract/files';
import { appLog } from '../utils/log_service';

const width = 480;
/** The first frames of many films are black. */
const moment = 1;

/** By the film's file. Whoever shows the same film again finds its picture here, or that there is none. */
const stills = new Map<string, Promise<string | undefined>>();

/** The address of a picture out of a film on the phone; undefined when it has none that can be shown. */
export function videoStill(path: string): Promise<string | undefined> {
  let still = stills.get(path);
  if (!still) {
    still = take(path).catch((error: unknown) => {
      appLog(`[VideoStill] 视频截图失败: ${error}`);
      return undefined;
    });
    stills.set(path, still);
  }
  return still;
}

async function take(path: string): Promise<string | undefined> {
  const { ALL_FORMATS, CanvasSink, Input, UrlSource } = await import('mediabunny');
  const input = new Input({ formats: ALL_FORMATS, source: new UrlSource(fileAddress(path)) });
  try {
    const track = await input.getPrimaryVideoTrack();
    if (!track) return undefined;
    const sink = new CanvasSink(track, { width });
    const frame = (await sink.getCanvas(moment)) ?? (await sink.getCanvas(await track.getFirstTimestamp()));
    if (!frame) return undefined;
    return URL.createObjectURL(await pictureOf(frame.canvas));
  } finally {
    input.dispose();
  }
}

const pictureOf = (canvas: HTMLCanvasElement | OffscreenCanvas): Promise<Blob> =>
  'convertToBlob' in canvas
    ? canvas.convertToBlob({ type: 'image/jpeg', quality: 0.8 })
    : new Promise((resolve, reject) =>
        canvas.toBlob((blob) => (blob ? resolve(blob) : reject(new Error('no picture'))), 'image/jpeg', 0.8),
      );
