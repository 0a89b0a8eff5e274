import { type EmojiWriting, splitEmoji } from './emoji_codes';

const isBlock = (node: Node | null): boolean => node !== null && /^(DIV|P)$/.test(node.nodeName);

/** The engine puts a paragraph that it makes by itself into a block of its own. */
export const hasBlocks = (root: HTMLElement): boolean => [...root.childNodes].some(isBlock);

/** The text that nodes stand for. */
export function textOf(root: Node): string {
  let text = '';
  for (const node of root.childNodes) {
    const beginsLine = isBlock(node) || isBlock(node.previousSibling);
    if (beginsLine && text !== '' && !text.endsWith('\n')) text += '\n';
    if (node instanceof Text) text += node.data.replaceAll('\u00a0', ' ');
    else if (node instanceof HTMLElement && node.dataset.code) text += node.dataset.code;
    else text += node.nodeName === 'BR' ? '\n' : textOf(node);
  }
  return text;
}

/** The text of a whole field: its last break only holds the line open. */
export const textIn = (root: HTMLElement): string => textOf(root).replace(/\n$/, '');

function pictureOf(code: string, file: string, name: string): HTMLImageElement {
  const picture = document.createElement('img');
  picture.src = `/${file}`;
  picture.alt = name;
  picture.dataset.code = code;
  picture.draggable = false;
  return picture;
}

function nodesOf(text: string, writing?: EmojiWriting): Node[] {
  return splitEmoji(text, writing).flatMap((part): Node[] => {
    if (typeof part !== 'string') return [pictureOf(part.code, part.file, part.name)];
    return part
      .split('\n')
      .flatMap((line, at) => [...(at > 0 ? [document.createElement('br')] : []), document.createTextNode(line)])
      .filter((node) => !(node instanceof Text) || node.data !== '');
  });
}

export const htmlOf = (text: string, writing?: EmojiWriting): string => {
  const holder = document.createElement('div');
  holder.append(...nodesOf(text, writing));
  return holder.innerHTML;
};

export function fill(root: HTMLElement, text: string, writing?: EmojiWriting): void {
  root.replaceChildren(...nodesOf(text, writing));
  if (text.endsWith('\n')) root.append(document.createElement('br'));
}

/** True where somebody typed or pasted a code that is not a picture yet. */
export const hasBareCode = (root: HTMLElement, writing?: EmojiWriting): boolean =>
  [...root.childNodes].some(
    (node) => node instanceof Text && splitEmoji(node.data, writing).some((part) => typeof part !== 'string'),
  );

/** Where the cursor stands in the element's text; undefined when it is somewhere else. */
export function cursorIn(root: HTMLElement): { start: number; end: number } | undefined {
  const selection = document.getSelection();
  if (!selection?.rangeCount) return undefined;
  const range = selection.getRangeAt(0);
  if (!root.contains(range.startContainer) || !root.contains(range.endContainer)) return undefined;
  const before = (container: Node, offset: number) => {
    const part = document.createRange();
    part.selectNodeContents(root);
    part.setEnd(container, offset);
    return textOf(part.cloneContents()).length;
  };
  return { start: before(range.startContainer, range.startOffset), end: before(range.endContainer, range.endOffset) };
}

/** Where the engine has a place of the text. */
function placeOf(root: HTMLElement, at: number): [node: Node, offset: number] {
  let left = at;
  for (const [index, node] of [...root.childNodes].entries()) {
    const length =
      node instanceof Text ? node.data.length : node instanceof HTMLElement ? (node.dataset.code?.length ?? 1) : 0;
    if (left <= length) return node instanceof Text ? [node, left] : [root, left === 0 ? index : index + 1];
    left -= length;
  }
  return [root, root.childNodes.length];
}

export function putCursor(root: HTMLElement, start: number, end = start): void {
  document.getSelection()?.setBaseAndExtent(...placeOf(root, start), ...placeOf(root, end));
}
