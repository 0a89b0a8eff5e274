/*
 * Shows pictures that load next to ones that are missing or aren't pictures at all, along with
 * placeholders, avatars, files on the phone, grids with a viewer and a page of two hundred. Sample
 * pictures go through `coverPath` to get their path. The film and the long picture are first
 * written under `/temporary/kit/` through `host.files`, and what shows them waits for that write.
 */
import { useEffect, useState } from 'react';
import { CryptImageCacheManager } from '@/core/foundation/picture_loader';
import { coverPath } from '@/core/foundation/picture_source';
import { showImageView } from '@/kit/pictures/image_view';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import { LocalVideoStill } from '@/kit/pictures/local_video_still';
import { NineGridView } from '@/kit/pictures/nine_grid_view';
import { Card, Row } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { host } from '@/platform/host';
import { UserAvatar } from '@/shared/people/user_avatar';
import filmAddress from '../../../service/media/clips/astronaut.mp4?url';
import { covers, faces, photos, tall } from '../samples';
import styles from './kit.module.css';

/** A picture and a film that lie on the phone, as if somebody had picked them. */
async function filesOfPhone(): Promise<{ picture: string; film: string }> {
  const film = '/temporary/kit/film.mp4';
  // The film comes with the kit as an asset and is copied, so that the still can be given a path
  // on the phone instead of an address. Both files are there before the paths are returned.
  const clip = await fetch(filmAddress);
  await host.files.write(film, new Uint8Array(await clip.arrayBuffer()));
  // The picture's path is the one the image cache answers with, unlike the film's, which is fixed
  // above.
  return { film, picture: await CryptImageCacheManager.getSingleFile(coverPath(covers[5]!)) };
}

/**
 * Draws nothing until both paths are known, so the section appears as a whole. `none.png` isn't
 * written by this page, and the second still gets a picture where a film belongs, with a text as
 * its child; the failing cases can thus be compared with the working ones.
 */
function FromThePhone() {
  const [files, setFiles] = useState<{ picture: string; film: string }>();
  // `void` makes the effect return undefined. React would otherwise get the promise where it
  // expects a cleanup function.
  useEffect(() => void filesOfPhone().then(setFiles), []);
  if (!files) return null;
  return (
    <div className={styles.four}>
      <KxCachedImage path={files.picture} radius={10} alt="手机里的图" />
      <KxCachedImage path="/temporary/kit/none.png" radius={10} alt="已删除的图" />
      <UserAvatar address={files.picture} id={1} size="extraLarge" alt="手机里的头像" />
      <div data-testid="film" className={styles.still}>
        <LocalVideoStill path={files.film} />
      </div>
      <div data-testid="no film" className={styles.still}>
        <LocalVideoStill path={files.picture}>没有画面</LocalVideoStill>
      </div>
    </div>
  );
}

/**
 * The pictures under the placeholder heading point at a private network address that isn't
 * expected to answer, so the placeholders stay in view long enough to be compared. Three of them
 * name a placeholder and the last one leaves it to the default.
 */
export const Pictures = () => (
  <Scaffold title="图片">
    <div className={styles.sheet}>
      <h2>正常、缺失、不是图片、危险地址</h2>
      <div className={styles.four}>
        <KxCachedImage path={coverPath(covers[3]!)} radius={10} alt="封面" />
        <KxCachedImage path="data/covers/00000000_1.f1d" radius={10} alt="没有的图" />
        <KxCachedImage path="status" radius={10} alt="不是图片" />
        <KxCachedImage path="javascript:alert(1)" radius={10} alt="危险地址" />
      </div>
      <h2>占位</h2>
      <div className={styles.four}>
        <KxCachedImage path="http://10.255.255.1/a.f1d" placeholder="largePoster" radius={14} />
        <KxCachedImage path="http://10.255.255.1/b.f1d" placeholder="smallPoster" radius={10} />
        <KxCachedImage path="http://10.255.255.1/c.f1d" placeholder="gameIcon" radius={14} />
        <KxCachedImage path="http://10.255.255.1/d.f1d" radius={10} />
      </div>
      <h2>头像</h2>
      <div className={styles.row}>
        <UserAvatar address={coverPath(faces[0]!)} id={1} size="small" />
        <UserAvatar address={coverPath(faces[1]!)} id={2} />
        <UserAvatar address={coverPath(faces[2]!)} id={3} size="large" />
        <UserAvatar id={4} address="" size="extraLarge" alt="内置头像" />
        <UserAvatar address="data/avatar/none.f1d" id={5} size={56} />
      </div>
      <h2>手机里的文件</h2>
      <FromThePhone />
    </div>
  </Scaffold>
);

/**
 * Ten pictures: photos 0 to 5, a tall one in seventh place, then photos 7 to 9. The largest grid
 * shows indexes 0 to 8, while the viewer gets all ten, so it holds one picture more than the grid.
 */
const gallery = [...photos.slice(0, 6), tall[0]!, photos[7]!, photos[8]!, photos[9]!].map((image) => coverPath(image));

/**
 * Hands the viewer a `file` entry instead of a path of the service. The viewer opens after the
 * write has finished, or it could look for a file that isn't there yet.
 */
async function showLong(): Promise<void> {
  const file = '/temporary/kit/long.webp';
  const long = await fetch('/images/nxpaystudy.webp');
  await host.files.write(file, new Uint8Array(await long.arrayBuffer()));
  showImageView([{ file }]);
}

/**
 * The second row pairs a large picture that doesn't exist with a small one from the gallery, to
 * show what the viewer does when just the small one can be had. In the grids a cell passes its
 * index on, so the viewer starts at the picture that was tapped.
 */
export const Gallery = () => (
  <Scaffold title="图库">
    <Card>
      <Row title="长图" onPress={() => void showLong()} />
      <Row title="只有小图" onPress={() => showImageView([{ path: coverPath('data/none', 3), small: gallery[0]! }])} />
    </Card>
    {[9, 4, 2, 1].map((count) => (
      <div key={count} className={styles.sheet}>
        <h2>{count} 张</h2>
        <NineGridView
          count={count}
          cell={(index) => (
            <button type="button" className={styles.fill} onClick={() => showImageView(gallery, { index })}>
              <KxCachedImage path={gallery[index]!} radius={8} alt={`图片 ${index + 1}`} />
            </button>
          )}
        />
      </div>
    ))}
  </Scaffold>
);

/** Two hundred addresses, each of which the service sees as another picture. */
const many = Array.from({ length: 200 }, (_, at) => {
  const all = [...covers, ...photos];
  // Goes through the samples with 1 as the second argument, then again with 2 and 3, which keeps
  // the paths distinct so that they can serve as keys. With 80 samples, `at` 85 would be sample 5
  // with 2. The cast holds from 67 samples up; with fewer, a fourth round would begin before 200.
  return coverPath(all[at % all.length]!, (Math.floor(at / all.length) + 1) as 1 | 2 | 3);
});

export const ManyPictures = () => (
  <Scaffold title="二百张图">
    <div className={styles.grid} data-testid="many">
      {many.map((path) => (
        <KxCachedImage key={path} path={path} height={180} radius={10} />
      ))}
    </div>
  </Scaffold>
);
