/*
 * Measures the open page inside the browser and returns one line of text for each kind of problem
 * at each place. `look` first waits for motions, then walks the texts, and only then tries the
 * controls. That order matters, because trying a control scrolls the lists around it, and the
 * texts are measured where the page stood before. `checkSizes` repeats the whole look while
 * something is found, and what it returns comes from the last look alone.
 */
import type { Page } from '@playwright/test';
import { settled } from './page_check';

/**
 * What somebody could not reach or read on whatever lies on top: wider than the phone, a control that can't be brought
 * into sight and touched, a text that is cut without "…", that lies on another, or a figure in two lines.
 */
export async function checkSizes(page: Page): Promise<string[]> {
  let found = await look(page);
  // A busy machine may still have been drawing.
  for (let looks = 0; found.length > 0 && looks < 2; looks++) {
    await settled(page);
    found = await look(page);
  }
  return found;
}

/**
 * The function runs in the page, so it can use nothing from this module, and its helpers have to
 * be declared inside it.
 */
const look = (page: Page): Promise<string[]> =>
  page.evaluate(async () => {
    interface Box {
      left: number;
      top: number;
      right: number;
      bottom: number;
    }
    // One of each kind and place is enough to read.
    const found = new Map<string, string>();
    const add = (problem: string, ...elements: Element[]) => {
      // Digits are dropped from the key, so "cut sideways by 12" and "cut sideways by 15" at one
      // place count once, and the first keeps its number.
      const kind = [problem.replaceAll(/\d+/g, ''), ...elements.map(where)].join();
      if (!found.has(kind)) found.set(kind, [problem, elements.map((one) => say(one)).join(' and ')].join(': '));
    };
    // It may still be on its way in; what never ends, such as a notice that rolls, is not waited for.
    const motions = document.getAnimations().filter((one) => one.effect?.getTiming().iterations !== Infinity);
    // A paused animation never settles its `finished`, so the wait ends after 700 ms at the
    // latest.
    const limit = new Promise((done) => setTimeout(done, 700));
    await Promise.race([Promise.allSettled(motions.map((one) => one.finished)), limit]);
    const root = [...document.querySelectorAll<HTMLElement>('[data-entry][data-current]')].at(-1);
    if (!root) return ['nothing is open'];
    const screen = root.getBoundingClientRect();

    // A class such as `_title_1x2y_3` gives "title"; without one of that form the tag name stands
    // in.
    const nameOf = (element: Element) =>
      /_([a-zA-Z]+)_[\w-]+/.exec(element.getAttribute('class') ?? '')?.[1] ?? element.localName;
    const where = (element: Element) => {
      const names: string[] = [];
      for (let up: Element | null = element; up && up !== root && names.length < 4; up = up.parentElement)
        names.unshift(nameOf(up));
      return names.join(' > ');
    };
    const say = (element: Element) => {
      const text = element.getAttribute('aria-label') ?? element.textContent ?? '';
      return `“${text.trim().slice(0, 24)}” (${where(element)})`;
    };

    // What moves by itself, waits beside what is shown, or is not there yet.
    const moves = (element: Element) => {
      // The frame is two levels above the slide. A slide more than 2 px from the frame's left edge
      // is passing or waiting, so its contents are not judged.
      const slide = element.closest('[class*="_slide_"]');
      const frame = slide?.parentElement?.parentElement?.getBoundingClientRect();
      const box = slide?.getBoundingClientRect();
      if (frame && box && Math.abs(box.left - frame.left) > 2) return true;
      return element.closest('[data-moves], [inert], [aria-hidden="true"]') !== null;
    };
    // A row may show as many as fit on its lines, and leave out the others.
    const isLeftOut = (element: Element) => {
      for (let one = element; one.parentElement && one !== root; one = one.parentElement) {
        const { flexWrap, overflowY } = getComputedStyle(one.parentElement);
        if (flexWrap !== 'wrap' || !/hidden|clip/.test(overflowY)) continue;
        // In a row that ends at 140, an item that starts at 136 or lower is on a line that was
        // left out.
        if (one.getBoundingClientRect().top >= one.parentElement.getBoundingClientRect().bottom - 4) return true;
      }
      return false;
    };
    const isSeen = (element: Element) =>
      element.checkVisibility({ opacityProperty: true, visibilityProperty: true }) &&
      !moves(element) &&
      !isLeftOut(element);

    // A computed style is live, so keeping the object saves calls and still tells the present
    // values.
    const styles = new Map<Element, CSSStyleDeclaration>();
    const styleOf = (element: Element) => {
      const style = styles.get(element) ?? getComputedStyle(element);
      styles.set(element, style);
      return style;
    };
    // Hidden overflow does not count, since a finger can't move it; one pixel is allowed for
    // rounding.
    const scrolls = (element: Element, axis: 'X' | 'Y') =>
      /auto|scroll/.test(styleOf(element)[`overflow${axis}`]) &&
      (axis === 'X' ? element.scrollWidth > element.clientWidth + 1 : element.scrollHeight > element.clientHeight + 1);

    if (root.scrollWidth > root.clientWidth + 1)
      add(`wider than the phone: ${root.scrollWidth} of ${root.clientWidth}`);

    // Texts
    const texts: { element: Element; boxes: Box[]; scroller: Element | null }[] = [];
    const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
    const range = document.createRange();
    while (walker.nextNode() && texts.length < 1200) {
      const node = walker.currentNode as Text;
      const element = node.parentElement!;
      const text = node.data.trim();
      if (text === '' || !isSeen(element)) continue;
      range.selectNodeContents(node);
      const size = Number.parseFloat(styleOf(element).fontSize);
      // Only the letters: the boxes of a font reach further than its lines.
      let boxes: Box[] = [...range.getClientRects()]
        .filter(({ width }) => width > 0.5)
        .map(({ left, right, top, bottom }) => {
          const middle = (top + bottom) / 2;
          return { left, right, top: middle - size * 0.42, bottom: middle + size * 0.42 };
        });
      if (boxes.length === 0) continue;
      // Tops are grouped in steps of 4 px, so several boxes on one line count once: tops of 100
      // and 101 both give 25, while 124 gives 31.
      const lines = new Set(boxes.map(({ top }) => Math.round(top / 4))).size;
      if (lines > 1 && /^[¥\d][\d.,:]*\s?(万|亿|%|元|金币)?\S{0,2}$/.test(text) && text.length < 14)
        add(`a figure in ${lines} lines`, element);
      // Five letters in four lines are reported, since 4 > 3 and 4 >= 5 - 1.
      if (lines > 3 && lines >= text.length - 1) add(`letter by letter`, element);

      let isInline = true;
      let scroller: Element | null = null;
      let [flowsX, flowsY] = [false, false];
      // Goes outwards from the text, and each box that cuts narrows `boxes` for the next, so a
      // part that is already hidden is not reported again further out.
      for (let up: Element | null = element; up && up !== root.parentElement; up = up.parentElement) {
        const style = styleOf(up);
        const isBox = !/^(inline|contents)$/.test(style.display);
        const cutsX = style.overflowX !== 'visible';
        const cutsY = style.overflowY !== 'visible';
        if (isBox && (cutsX || cutsY)) {
          const { left, right, top, bottom } = up.getBoundingClientRect();
          const isClamped = style.webkitLineClamp !== 'none' && style.webkitLineClamp !== '';
          // Only what stands in a box by itself ends in "…" there.
          const hasDots = isInline && !/flex|grid/.test(style.display) && style.textOverflow === 'ellipsis';
          // Set before the cuts are judged: what a scroller hides can be scrolled to, so neither
          // it nor a box around it is blamed on that axis.
          if (scrolls(up, 'X')) flowsX = true;
          if (scrolls(up, 'Y')) flowsY = true;
          // The furthest that a letter box reaches past either side: a right edge of 310 in a box
          // that ends at 300 gives 10.
          const over = Math.max(...boxes.map((box) => Math.max(box.right - right, left - box.left)));
          if (cutsX && !flowsX && !hasDots && over > 1.5) add(`cut sideways by ${Math.round(over)}`, element);
          const under = Math.max(...boxes.map((box) => Math.max(box.bottom - bottom, top - box.top)));
          if (cutsY && !flowsY && !isClamped && under > 1.5) add(`cut in height by ${Math.round(under)}`, element);
          // Overflow is clipped at the outer edge of the padding, so a clamped text with room
          // below can show part of the line after its last.
          if (isClamped && Number.parseFloat(style.paddingBottom) > 3 && up.scrollHeight > up.clientHeight + 3)
            add('a line under “…”', element);
          boxes = boxes
            .map((box) => ({
              left: cutsX ? Math.max(box.left, left) : box.left,
              right: cutsX ? Math.min(box.right, right) : box.right,
              top: cutsY ? Math.max(box.top, top) : box.top,
              bottom: cutsY ? Math.min(box.bottom, bottom) : box.bottom,
            }))
            .filter((box) => box.right - box.left > 1 && box.bottom - box.top > 1);
          // Nothing of the text is left in sight, so it can't lie on another either.
          if (boxes.length === 0) break;
        }
        if (isBox) isInline = false;
        if (!scroller && (scrolls(up, 'Y') || scrolls(up, 'X'))) scroller = up;
      }
      if (!flowsX && boxes.some((box) => box.right > screen.right + 1.5 || box.left < screen.left - 1.5))
        add(`over the edge`, element);
      if (boxes.length > 0) texts.push({ element, boxes, scroller });
    }
    // Sorted by top, so the inner loop may stop at the first box that starts below the present
    // one.
    const all = texts.flatMap((one) => one.boxes.map((box) => ({ ...one, box }))).sort((a, b) => a.box.top - b.box.top);
    for (const [at, one] of all.entries())
      for (let next = at + 1; next < all.length && all[next]!.box.top < one.box.bottom - 2; next++) {
        const other = all[next]!;
        // Texts in different scrollers may pass over each other, as under a fixed bar, so only
        // those with the same nearest scroller are compared.
        if (other.element === one.element || other.scroller !== one.scroller) continue;
        const width = Math.min(one.box.right, other.box.right) - Math.max(one.box.left, other.box.left);
        const height = Math.min(one.box.bottom, other.box.bottom) - Math.max(one.box.top, other.box.top);
        if (width > 2 && height > 2) add('a text on another', one.element, other.element);
      }

    // Controls: the first and the last of each kind.
    const frame = () => new Promise((done) => requestAnimationFrame(done));
    const kinds = new Map<string, HTMLElement[]>();
    for (const control of root.querySelectorAll<HTMLElement>(
      'button, a, input, textarea, [role="button"], [role="tab"]',
    ))
      if (control.tabIndex >= 0 && isSeen(control)) {
        // The whole class is part of the key, so a chosen tab with a class of its own is tried
        // apart from the others.
        const kind = `${where(control)} ${control.getAttribute('class')}`;
        kinds.set(kind, [...(kinds.get(kind) ?? []), control]);
      }
    const scrolled = new Set<Element>();
    const intoSight = (element: HTMLElement) => {
      // A page may fold what stands above a list while that is scrolled.
      for (const other of scrolled) if (!other.contains(element)) other.scrollTop = 0;
      // Inner scrollers move first, and both boxes are measured anew at each level, because the
      // step before has moved the control.
      for (let up = element.parentElement; up && up !== root; up = up.parentElement) {
        const [box, view] = [element.getBoundingClientRect(), up.getBoundingClientRect()];
        if (scrolls(up, 'Y')) {
          // Of what is higher than the screen, its upper part.
          const height = Math.min(box.height, view.height * 0.8);
          // Brings the middle of the control to the middle of the view: with a view from 100 to
          // 700 and a control 40 high at 900, it scrolls by 900 + 20 - 400 = 520.
          up.scrollTop += box.top + height / 2 - (view.top + view.bottom) / 2;
          scrolled.add(up);
        }
        if (scrolls(up, 'X')) up.scrollLeft += (box.left + box.right - view.left - view.right) / 2;
      }
    };
    for (const controls of kinds.values())
      for (const control of new Set([controls[0]!, controls.at(-1)!])) {
        // Scrolling for an earlier control may have made the page drop this one.
        if (!control.isConnected) continue;
        intoSight(control);
        // The first callback still comes before its frame is painted; the second lets the page
        // answer the scrolling before anything is measured.
        await frame();
        await frame();
        const box = control.getBoundingClientRect();
        if (box.width < 2 || box.height < 2 || !isSeen(control)) continue;
        // A label passes its touch on to its control. The check for an empty id keeps a label
        // without `for` from matching a control without an id.
        const isHit = (hit: Element | null) =>
          hit &&
          (control.contains(hit) ||
            hit.closest('label')?.contains(control) ||
            (control.id !== '' && hit.closest('label')?.htmlFor === control.id));
        // On what is large, such as a whole card, others may stand.
        const shares = Math.max(box.width, box.height) > 120 ? [0.5, 0.06, 0.25, 0.75, 0.94] : [0.5];
        const points = shares.flatMap((x) =>
          shares.map((y) => [box.left + x * box.width, box.top + y * box.height] as const),
        );
        const inside = points.filter(
          ([x, y]) => x > screen.left && x < screen.right && y > screen.top && y < screen.bottom,
        );
        if (inside.length === 0) add('out of reach', control);
        else if (!inside.some(([x, y]) => isHit(document.elementFromPoint(x, y)))) {
          // If the element hit contains the control, the control's own box is clipped there;
          // anything else lies over it.
          const hit = document.elementFromPoint(...inside[0]!);
          add(hit?.contains(control) ? 'cut off' : 'covered', control, ...(hit ? [hit] : []));
        }
      }
    return [...found.values()];
  });
