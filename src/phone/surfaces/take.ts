/**
 * Turns live camera pictures into files, a single frame through a canvas or a film through a
 * recorder, both named by the digits of the UTC time down to the second.
 */
const named = (extension: string) => `${new Date().toISOString().replaceAll(/[-:T]|\..*/g, '')}.${extension}`;

/** What the viewfinder shows now, as a JPEG. */
export async function snapshot(video: HTMLVideoElement): Promise<File | null> {
  // A video without a size yet reports 0; the canvas then gets 1 by 1.
  const canvas = new OffscreenCanvas(video.videoWidth || 1, video.videoHeight || 1);
  canvas.getContext('2d')!.drawImage(video, 0, 0);
  const blob = await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.92 });
  return new File([blob], `IMG_${named('jpg')}`, { type: 'image/jpeg' });
}

export function record(stream: MediaStream): { stop: () => void; file: Promise<File | null> } {
  const type = ['video/mp4', 'video/webm'].find((one) => MediaRecorder.isTypeSupported(one)) ?? '';
  const recorder = new MediaRecorder(stream, { mimeType: type });
  const parts: Blob[] = [];
  recorder.ondataavailable = ({ data }) => parts.push(data);
  const file = new Promise<File | null>((resolve) => {
    recorder.onerror = () => resolve(null);
    // The recorder hands over its last part before it reports the stop, so `parts` is complete
    // here.
    recorder.onstop = () => resolve(new File(parts, `VID_${named(type.split('/')[1] ?? 'webm')}`, { type }));
  });
  recorder.start(1000);
  // A repeated call does nothing, so timer and shutter may both ask.
  return { stop: () => recorder.state !== 'inactive' && recorder.stop(), file };
}
