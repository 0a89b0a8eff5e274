/** Elements that wait for their next film. A new one costs a decoder and a sound output. */
const idle: HTMLVideoElement[] = [];
const mostIdle = 3;

export function takeElement(): HTMLVideoElement {
  const element = idle.pop() ?? document.createElement('video');
  element.playsInline = true;
  element.preload = 'auto';
  element.disablePictureInPicture = true;
  element.disableRemotePlayback = true;
  return element;
}

/** The element must have lost its listeners. */
export function giveBackElement(element: HTMLVideoElement): void {
  element.pause();
  element.remove();
  element.removeAttribute('src');
  element.removeAttribute('style');
  // Without a source this lets go of the film and its decoder.
  element.load();
  element.loop = false;
  element.muted = false;
  if (idle.length < mostIdle) idle.push(element);
}

/** Seconds that may be missing between two pieces of film; playing over them is a blink. */
const smallGap = 0.5;

/** The second up to which the film has arrived from where it is. */
export function bufferedTo({ buffered, currentTime }: HTMLVideoElement): number {
  let end = currentTime;
  for (let at = 0; at < buffered.length; at++)
    if (buffered.start(at) <= end + smallGap && buffered.end(at) > end) end = buffered.end(at);
  return end;
}

/** Film has arrived, but not the piece that comes next. */
export const isBeforeGap = (element: HTMLVideoElement): boolean => {
  const { buffered } = element;
  return buffered.length > 0 && buffered.end(buffered.length - 1) > bufferedTo(element);
};
