import { useLayoutEffect, useRef } from 'react';
import { openPlainTarget } from '@/core/services/advertising/jumps';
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
    const words = place.current!;
    words.replaceChildren(readHtml(html));
    const follow = (event: Event) => {
      const link = (event.target as Element).closest('a');
      if (!link) return;
      event.preventDefault();
      void openPlainTarget(link.getAttribute('href') ?? '', '公告');
    };
    words.addEventListener('click', follow);
    // The middle button would open the link in the browser beneath.
    words.addEventListener('auxclick', follow);
    return () => {
      words.removeEventListener('click', follow);
      words.removeEventListener('auxclick', follow);
    };
  }, [html]);
  return <div ref={place} className={styles.rich} />;
}
