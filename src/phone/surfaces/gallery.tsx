/*
 * Lets the user pick pictures from the host's gallery folder, or files through the computer's
 * dialog, and answers with `File` objects. On opening it lists the folder; if nothing fits, it
 * goes straight to the dialog when the browser allows that, and otherwise shows the page. Gallery
 * entries are read into files only when the choice is final.
 */
import { FolderOpen, X } from 'lucide-react';
import { useEffect, useState } from 'react';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { type FileEntry, fileAddress } from '@/platform/contract/files';
import { host } from '@/platform/host';
import type { SurfaceProps } from '../system_question';
import { chooseFiles } from './choose_files';
import styles from './gallery.module.css';

const types: Record<string, string> = { png: 'image/png', jpg: 'image/jpeg', webp: 'image/webp', gif: 'image/gif' };
/**
 * The part after the last dot decides: `a.b.png` gives `image/png`. Other endings give undefined,
 * which also serves as the filter in `look`.
 */
const typeOf = ({ name }: FileEntry) => types[name.split('.').at(-1)!];

async function read(picture: FileEntry): Promise<File> {
  const content = await (await fetch(fileAddress(picture.path))).blob();
  // The type is there because only entries that passed `typeOf` are shown.
  return new File([content], picture.name, { type: typeOf(picture)! });
}

/** The phone's photo gallery and, through it, the computer's files. An empty gallery leads on at once. */
export function GalleryQuestion({ question }: SurfaceProps<'gallery'>) {
  const { accept, limit } = question.ask;
  const [pictures, setPictures] = useState<FileEntry[]>();
  const [chosen, setChosen] = useState<readonly FileEntry[]>([]);

  const fromComputer = async () => {
    const files = await chooseFiles(accept, limit > 1);
    // Closing the dialog returns to the pictures if there are some; with an empty gallery it
    // answers with an empty list.
    if (files.length > 0 || pictures?.length === 0) question.answer(files);
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when it opens
  useEffect(() => {
    const look = async () => {
      // Only images are looked up in the folder. A failed listing counts as an empty one.
      const found = accept === 'image' ? await host.files.list('/gallery').catch(() => []) : [];
      const known = found.filter(typeOf);
      // Browsers open a file dialog only shortly after a user's action, and the listing may have
      // outlasted that time. Then the page is shown, and its button brings a fresh tap.
      if (known.length === 0 && navigator.userActivation?.isActive)
        question.answer(await chooseFiles(accept, limit > 1));
      else setPictures(known.sort((a, b) => b.modified - a.modified).slice(0, 60));
    };
    void look();
  }, []);

  // `Promise.all` keeps the order, so the files arrive in the order they were chosen.
  const answer = async (those: readonly FileEntry[]) => question.answer(await Promise.all(those.map(read)));
  const take = (one: FileEntry) => {
    // With a limit of 1 a tap is the answer. Otherwise it adds or removes the picture, and at the
    // limit a further one is ignored. The place shown is the index plus 1, so removing the first
    // of three turns 2 and 3 into 1 and 2.
    if (limit === 1) void answer([one]);
    else if (chosen.includes(one)) setChosen(chosen.filter((other) => other !== one));
    else if (chosen.length < limit) setChosen([...chosen, one]);
  };

  if (!pictures) return null;
  return (
    <section className={styles.page} aria-label="相册">
      <header>
        <IconButton label="关闭" onClick={question.dismiss}>
          <Icon of={X} size={24} />
        </IconButton>
        <h1>{accept === 'image' ? '选择照片' : '选择视频'}</h1>
        {chosen.length > 0 && (
          <button type="button" className={styles.done} onClick={() => void answer(chosen)}>
            完成 ({chosen.length})
          </button>
        )}
      </header>
      <div className={styles.grid}>
        <button type="button" className={styles.computer} onClick={() => void fromComputer()}>
          <Icon of={FolderOpen} size={26} />
          电脑中的文件
        </button>
        {pictures.map((one) => (
          <button
            type="button"
            key={one.path}
            aria-label={one.name}
            aria-pressed={limit > 1 ? chosen.includes(one) : undefined}
            onClick={() => take(one)}
          >
            <img src={fileAddress(one.path)} alt="" loading="lazy" />
            {limit > 1 && <span className={styles.place}>{chosen.indexOf(one) + 1 || ''}</span>}
          </button>
        ))}
      </div>
    </section>
  );
}
