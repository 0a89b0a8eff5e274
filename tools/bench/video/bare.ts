import Hls from 'hls.js';

/** What the library's own example does; answers the milliseconds until the first picture. A cover comes before it. */
async function openVideo(playlist: string, cover?: string): Promise<number> {
  document.querySelector('video')?.remove();
  const began = performance.now();
  if (cover) await (await fetch(cover)).arrayBuffer();
  const video = document.createElement('video');
  document.body.append(video);
  return new Promise((resolve, reject) => {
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
