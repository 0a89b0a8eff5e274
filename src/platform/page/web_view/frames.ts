/** Where frames wait that nothing shows: out of sight, yet as large as a screen, so that their pages go on. */
let waiting: HTMLElement | undefined;

function waitingRoom(): HTMLElement {
  if (!waiting) {
    waiting = document.createElement('div');
    waiting.ariaHidden = 'true';
    waiting.inert = true;
    waiting.style.cssText =
      'position:fixed;left:0;top:0;width:393px;height:852px;visibility:hidden;z-index:-1;contain:strict';
    document.body.append(waiting);
  }
  return waiting;
}

/** Puts a frame into another place. Its page goes on, where the engine can move a frame as it is. */
export function place(frame: HTMLIFrameElement, into: Element): void {
  const target = into as Element & { moveBefore?: (node: Node, before: Node | null) => void };
  if (frame.isConnected && into.isConnected && target.moveBefore) target.moveBefore(frame, null);
  else into.append(frame);
}

export function park(frame: HTMLIFrameElement): void {
  place(frame, waitingRoom());
}
