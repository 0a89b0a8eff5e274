import { type Edit, editBetween, type Limits, settle, textOf } from './edit';

/** Where somebody writes: a field of the engine's own, or one in which emoji are pictures. */
export interface Paper {
  /** It and the focus may be gone. */
  readonly element: HTMLElement | null;
  text(): string;
  caret(): number;
  select(start: number, end: number): void;
  /** Over what is selected, by the engine's own command: only that can be undone. */
  insert(text: string): void;
  /** All of it, with the caret there or at the end; nobody can go back behind that. */
  write(text: string, caret?: number): void;
  /** What people see as one character each, unless letters say it. */
  readonly parts?: (text: string) => string[];
}

/**
 * The engine takes no command while it carries one out. Safari still does when a microtask comes, and would undo the
 * two in the wrong order.
 */
function afterCommand(act: () => void): void {
  if (navigator.vendor.startsWith('Apple')) requestAnimationFrame(act);
  else queueMicrotask(act);
}

/**
 * What a person writes, as its owner knows it. While an input method composes, the field is theirs: nothing in it
 * changes until the word is chosen. Then it loses what it can't take, where that was put in.
 */
export class Writing {
  /** What the owner has. */
  private told = '';
  /** What stood in the field before what is being composed. */
  private stood = '';
  private isMending = false;
  /** Texts that did not stay: whoever undoes passes them by. */
  private readonly refused = new Set<string>();

  constructor(
    private readonly paper: Paper,
    public limits: Limits,
    public onChange: (text: string) => void,
  ) {}

  /** Takes over a text that came from elsewhere. */
  show(text: string): void {
    if (text === this.told) return;
    this.told = text;
    this.stood = text;
    this.refused.clear();
    this.paper.write(text);
  }

  /** Call after every change that a person makes, and once more when an input method has ended. */
  readonly read = ({ nativeEvent }: { nativeEvent: Event }): void => {
    if (this.isMending) return;
    const { inputType = '', isComposing = false } = nativeEvent as InputEvent;
    const text = this.paper.text();
    if (inputType.startsWith('history')) {
      if (text === this.stood || this.refused.has(text)) this.goOn(inputType === 'historyUndo' ? 'undo' : 'redo');
      else this.keep(text);
      return;
    }
    const edit = settle(this.stood, editBetween(this.stood, text, this.paper.caret()), this.limits, this.paper.parts);
    // The owner has what would stay: whoever sends it may have no word to choose.
    if (isComposing) {
      this.tell(textOf(edit));
      return;
    }
    if (textOf(edit) !== text) {
      this.refused.add(text);
      afterCommand(() => this.mend(edit));
    }
    this.keep(textOf(edit));
  };

  /** Puts something in while the focus is elsewhere. */
  put(wish: Edit): void {
    const edit = settle(this.stood, wish, this.limits, this.paper.parts);
    this.paper.write(textOf(edit), edit.before.length + edit.put.length);
    this.keep(textOf(edit));
  }

  private keep(text: string): void {
    this.stood = text;
    this.tell(text);
  }

  private tell(text: string): void {
    if (text === this.told) return;
    this.told = text;
    this.onChange(text);
  }

  private goOn(command: 'undo' | 'redo'): void {
    afterCommand(() => {
      if (!document.execCommand(command) && this.paper.text() !== this.stood) this.paper.write(this.stood);
    });
  }

  private mend(edit: Edit): void {
    const { paper } = this;
    const wanted = textOf(edit);
    // Its owner may have put something else there meanwhile.
    if (wanted !== this.stood || !paper.element) return;
    const caret = edit.before.length + edit.put.length;
    if (paper.element !== document.activeElement) {
      paper.write(wanted, caret);
      return;
    }
    const now = paper.text();
    // To delete nothing would take the letter before the caret.
    if (now === wanted) return;
    const { before, put, after } = editBetween(now, wanted, caret);
    this.isMending = true;
    paper.select(before.length, now.length - after.length);
    paper.insert(put);
    paper.select(caret, caret);
    this.isMending = false;
  }
}
