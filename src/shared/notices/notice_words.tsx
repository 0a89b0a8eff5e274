import { useLayoutEffect, useRef } from 'react';
import { PictureLoader } from '@/core/foundation/picture_loader';
import { openPlainTarget } from '../advertising/jumps';
import { isHtml, readHtml, withLineBreaks } from './notice_text';
import styles from './notice_words.module.css';

/** What a notice says, in HTML or as plain text. Its links open as those of its buttons do. */
export function NoticeWords({ content }: { content: string }) {
  const text = withLineBreaks(content);
  return isHtml(text) ? <RichWords html={text} /> : <p className={styles.plain}>{text}</p>;
}

function RichWords({ html }: { html: string }) {
  const place = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const element = place.current!;
    const { words, pictures } = readHtml(html);
    element.replaceChildren(words);
    const left = new AbortController();
    for (const [picture, address] of pictures)
      PictureLoader.showIn(picture, { cache: 'image', address }, left.signal).catch(() => picture.remove());
    const follow = (event: Event) => {
      const link = (event.target as Element).closest('a');
      if (!link) return;
      event.preventDefault();
      void openPlainTarget(link.getAttribute('href') ?? '', '公告');
    };
    element.addEventListener('click', follow, { signal: left.signal });
    // The middle button would open the link in the browser beneath.
    element.addEventListener('auxclick', follow, { signal: left.signal });
    return () => left.abort();
  }, [html]);
  return <div ref={place} className={styles.rich} />;
}
