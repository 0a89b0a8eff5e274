import DOMPurify from 'dompurify';

const centred = 'ql-align-center';

const blocks = ['p', 'div', 'section', 'h1', 'h2', 'h3', 'h4', 'h5', 'h6', 'ul', 'ol', 'li', 'blockquote', 'br'];
const marks = ['b', 'strong', 'i', 'em', 'u', 's', 'span', 'a'];
const tables = ['table', 'thead', 'tbody', 'tr', 'th', 'td'];

/** Editors of notices write line breaks also as the characters "\n". */
export const withLineBreaks = (content: string): string =>
  content.replaceAll('\\r\\n', '\n').replaceAll('\\n', '\n').replaceAll(/\r\n?/g, '\n');

export const isHtml = (content: string): boolean => /<[^>]+>/.test(content);

/** The words of a notice with their plain marks; nothing else of its HTML is kept. */
export function readHtml(content: string): DocumentFragment {
  const words = DOMPurify.sanitize(content, {
    ALLOWED_TAGS: [...blocks, ...marks, ...tables, '#text'],
    ALLOWED_ATTR: ['href', 'class'],
    ALLOW_ARIA_ATTR: false,
    ALLOW_DATA_ATTR: false,
    RETURN_DOM_FRAGMENT: true,
  })!;
  // The client's own classes are not for notices.
  for (const element of words.querySelectorAll('[class]'))
    element.className = element.classList.contains(centred) ? centred : '';
  return words;
}
