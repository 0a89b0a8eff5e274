import DOMPurify from 'dompurify';
import { parseOutsideLink } from '@/core/utils/outside_link';

const centred = 'ql-align-center';

const blocks = ['p', 'div', 'section', 'h1', 'h2', 'h3', 'h4', 'h5', 'h6', 'ul', 'ol', 'li', 'blockquote', 'br'];
const marks = ['b', 'strong', 'i', 'em', 'u', 's', 'span', 'a', 'img'];
const tables = ['table', 'thead', 'tbody', 'tr', 'th', 'td'];

/** Editors of notices write line breaks also as the characters "\n". */
export const withLineBreaks = (content: string): string =>
  content.replaceAll('\\r\\n', '\n').replaceAll('\\n', '\n').replaceAll(/\r\n?/g, '\n');

export const isHtml = (content: string): boolean => /<[^>]+>/.test(content);

/** Pictures of a notice that have yet to be fetched, with their addresses. */
type NoticePictures = Map<HTMLImageElement, string>;

/**
 * The words and pictures of a notice with their plain marks; nothing else of its HTML is kept. No picture loads by
 * itself, and only those of the network are there.
 */
export function readHtml(content: string): { words: DocumentFragment; pictures: NoticePictures } {
  const words = DOMPurify.sanitize(content, {
    ALLOWED_TAGS: [...blocks, ...marks, ...tables, '#text'],
    ALLOWED_ATTR: ['href', 'class', 'src', 'alt'],
    ALLOW_ARIA_ATTR: false,
    ALLOW_DATA_ATTR: false,
    RETURN_DOM_FRAGMENT: true,
  })!;
  // The client's own classes are not for notices.
  for (const element of words.querySelectorAll('[class]'))
    element.className = element.classList.contains(centred) ? centred : '';
  const pictures: NoticePictures = new Map();
  for (const picture of words.querySelectorAll('img')) {
    const link = parseOutsideLink(picture.getAttribute('src') ?? '');
    picture.removeAttribute('src');
    if (link?.kind === 'web') pictures.set(picture, link.url);
    else picture.remove();
  }
  return { words, pictures };
}
