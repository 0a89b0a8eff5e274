/*
 * Fills a video element with a live camera or, where none can be had, with a file that the caller
 * supplies. Each way returns the same pair of torch and close, so the caller need not know which
 * one it got; close must be called to stop the tracks, the timer or the object address behind the
 * element.
 */
import { PlatformFailure } from '../contract/failure';
import type { Phone } from '../contract/phone';

type Camera = Awaited<ReturnType<Phone['openCamera']>>;

/**
 * Both are preferences, not demands: a computer with only a front camera still delivers a stream.
 */
const lens = { facingMode: 'environment', width: { ideal: 1280 } };

/** A computer with a camera may yet have no microphone: its films are silent. */
export const rearCamera = (audio = false): Promise<MediaStream> =>
  navigator.mediaDevices
    .getUserMedia({ audio, video: lens })
    .catch((error) => (audio ? rearCamera() : Promise.reject(error)));

/** Shows the rear camera in the element; a computer without one may show a file in its place. */
export async function openCamera(element: HTMLVideoElement, standIn: () => Promise<File | null>): Promise<Camera> {
  // Browsers let a muted video start without a touch; with sound, play could be rejected.
  element.muted = true;
  element.playsInline = true;
  try {
    const stream = await rearCamera();
    element.srcObject = stream;
    await element.play();
    const track = stream.getVideoTracks()[0];
    return {
      torch: (on) =>
        void track?.applyConstraints({ advanced: [{ torch: on } as MediaTrackConstraintSet] }).catch(() => {}),
      close: () => {
        for (const one of stream.getTracks()) one.stop();
        element.srcObject = null;
      },
    };
  } catch (error) {
    if ((error as Error).name === 'NotAllowedError') throw new PlatformFailure('refused', 'No right to the camera');
    const file = await standIn();
    if (!file) throw new PlatformFailure('not_found', 'There is no camera');
    return file.type.startsWith('video/') ? showVideo(element, file) : showPicture(element, file);
  }
}

async function showVideo(element: HTMLVideoElement, file: File): Promise<Camera> {
  const address = URL.createObjectURL(file);
  element.src = address;
  element.loop = true;
  await element.play();
  return {
    torch: () => {},
    close: () => {
      element.removeAttribute('src');
      // Loading without a source makes the element let go of the file before its address is
      // revoked.
      element.load();
      URL.revokeObjectURL(address);
    },
  };
}

async function showPicture(element: HTMLVideoElement, file: File): Promise<Camera> {
  const picture = await createImageBitmap(file);
  const canvas = document.createElement('canvas');
  canvas.width = picture.width;
  canvas.height = picture.height;
  const pen = canvas.getContext('2d')!;
  const stream = canvas.captureStream();
  const draw = () => pen.drawImage(picture, 0, 0);
  draw();
  // A still canvas sends no frames.
  const timer = setInterval(draw, 100);
  element.srcObject = stream;
  await element.play();
  return {
    torch: () => {},
    close: () => {
      // The timer stops before the picture is closed, since drawing a closed bitmap throws.
      clearInterval(timer);
      for (const one of stream.getTracks()) one.stop();
      element.srcObject = null;
      picture.close();
    },
  };
}
