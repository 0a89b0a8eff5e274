import Hls from 'hls.js';

/** What the library's own example does; answers the milliseconds until the first picture. */
function openVideo(playlist: string): Promise<number> {
  document.querySelector('video')?.remove();
  const video = document.createElement('video');
  document.body.append(video);
  return new Promise((resolve, reject) => {
    const began = performance.now();
    const hls = new Hls();
    hls.on(Hls.Events.ERROR, (_, data) => data.fatal && reject(new Error(data.details)));
    video.requestVideoFrameCallback(() => {
      resolve(performance.now() - began);
      setTimeout(() => hls.destroy());
    });
    hls.loadSource(playlist);
    hls.attachMedia(video);
    void video.play();
  });
}

const bare = { openVideo };
export type Bare = typeof bare;
Object.assign(window, { bare });
