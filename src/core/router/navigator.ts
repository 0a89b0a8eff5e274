import type { ReactNode } from 'react';
import { ChangeNotifier, ValueNotifier } from '../state/notifier';

export type Transition = 'slide' | 'slide_up' | 'fade' | 'none';
export type EntryKind = 'page' | 'dialog' | 'sheet';

export interface EntrySpec {
  kind: EntryKind;
  /** A route name, or a short name for a dialog or sheet. */
  name: string;
  args?: unknown;
  transition?: Transition;
  /** The back gesture closes it; true unless said otherwise. */
  dismissible?: boolean;
  /** A tap beside it closes it; true for sheets and false for dialogs unless said otherwise. */
  closesBeside?: boolean;
  /** How dark a dialog or sheet makes what lies beneath, from 0 to 1; the usual shade without. */
  shade?: number;
  /** A page that does not cover everything: what lies beneath stays drawn, though it counts as covered. */
  seeThrough?: boolean;
  /** A page that only shows something of the one beneath it larger: that one still counts as visible. */
  enlarges?: boolean;
  view: (entry: Entry) => ReactNode;
}

/** One page, dialog or sheet on the stack. It is closed by this handle, never by being "whatever is on top". */
export class Entry<Result = unknown> {
  /** Resolves with what it was closed with; undefined when it was dismissed or replaced. */
  readonly result: Promise<Result | undefined>;
  /** True while nothing lies over it. */
  readonly isCurrent = new ValueNotifier(true);
  /** True while no page covers it; a dialog or sheet above leaves it visible. */
  readonly isVisible = new ValueNotifier(true);
  /** The colour that this page wants for the icons of the status bar; undefined follows the theme. */
  readonly barIcons = new ValueNotifier<'light' | 'dark' | undefined>(undefined);
  /** `arriving` and `leaving` last until the view reports that the motion has ended. */
  phase: 'arriving' | 'here' | 'leaving' = 'arriving';
  /** Asked before the back gesture closes this entry: false keeps it. */
  backGuard: (() => boolean | Promise<boolean>) | undefined;
  private settle!: (result: Result | undefined) => void;

  constructor(
    private readonly navigator: Navigator,
    readonly id: number,
    readonly spec: EntrySpec,
  ) {
    this.result = new Promise((resolve) => {
      this.settle = resolve;
    });
  }

  get name(): string {
    return this.spec.name;
  }

  get isOpen(): boolean {
    return this.phase !== 'leaving';
  }

  /** Closes this very entry, wherever it stands; a second call does nothing. */
  close(result?: Result): void {
    this.navigator.remove(this as Entry, result);
  }

  /** Called by the navigator only. */
  finish(result?: Result): void {
    this.phase = 'leaving';
    this.settle(result);
  }
}

export interface NavigationObserver {
  didPush?(entry: Entry, below: Entry | undefined): void;
  didPop?(entry: Entry, below: Entry | undefined): void;
  didReplace?(entry: Entry, old: Entry): void;
}

/** What the client's table of pages tells. */
export interface RouteTable {
  /** Turns a name into a page. */
  page(name: string, args: unknown): EntrySpec;
  /** A page as a tab of the home shell. */
  tab(name: string): ReactNode;
  /** Loads a page's code before it is needed. */
  prefetch(name: string): Promise<void>;
  /** Whether a link of the service, an advertisement or a web page may name this page. */
  isOpenToLinks(name: string): boolean;
}

const noTable = (name: string): never => {
  throw new Error(`No route table for ${name}`);
};

/** One stack of live pages, dialogs and sheets. */
export class Navigator extends ChangeNotifier {
  /** In drawing order, those that are still leaving included. */
  entries: readonly Entry[] = [];
  readonly observers: NavigationObserver[] = [];
  /** Installed at the start. */
  routes: RouteTable = { page: noTable, tab: noTable, prefetch: noTable, isOpenToLinks: noTable };
  private count = 0;

  /** Those that are open, the lowest first. */
  get stack(): Entry[] {
    return this.entries.filter((entry) => entry.isOpen);
  }

  get top(): Entry | undefined {
    return this.entries.findLast((entry) => entry.isOpen);
  }

  get topPage(): Entry | undefined {
    return this.entries.findLast((entry) => entry.isOpen && entry.spec.kind === 'page');
  }

  get canPop(): boolean {
    return this.stack.length > 1;
  }

  /** Opens a page and resolves with its result when it closes. */
  push<Result = unknown>(name: string, args?: unknown): Promise<Result | undefined> {
    return this.open<Result>(this.routes.page(name, args)).result;
  }

  /** Puts a page in the place of the topmost page, or of the given one; resolves once that is done. */
  async replace(name: string, args?: unknown, old = this.topPage): Promise<void> {
    const entry = this.add(this.routes.page(name, args));
    if (old?.isOpen) {
      old.finish();
      for (const observer of this.observers) observer.didReplace?.(entry, old);
    }
    this.changed();
  }

  open<Result = unknown>(spec: EntrySpec): Entry<Result> {
    const below = this.top;
    const entry = this.add(spec);
    for (const observer of this.observers) observer.didPush?.(entry, below);
    this.changed();
    return entry as Entry<Result>;
  }

  /** Closes the top entry; does nothing when it is the last one. */
  pop(result?: unknown): void {
    if (this.canPop) this.top?.close(result);
  }

  /** Closes from the top down until the test holds or one entry is left. */
  popUntil(test: (entry: Entry) => boolean): void {
    const stack = this.stack;
    const kept = Math.max(stack.findLastIndex(test), 0);
    this.closeAll(stack.slice(kept + 1));
  }

  /** Closes everything and opens one page. */
  reset(name: string, args?: unknown): void {
    const old = this.stack;
    this.add(this.routes.page(name, args));
    this.closeAll(old);
  }

  /** The back gesture. False when nothing is left to close. */
  async back(): Promise<boolean> {
    const top = this.top;
    if (!top) return false;
    if (top.backGuard && !(await top.backGuard())) return true;
    if (top.spec.dismissible === false) return true;
    if (!top.isOpen) return true;
    if (!this.canPop) return false;
    top.close();
    return true;
  }

  remove(entry: Entry, result?: unknown): void {
    if (!entry.isOpen || !this.entries.includes(entry)) return;
    entry.finish(result);
    const below = this.top;
    for (const observer of this.observers) observer.didPop?.(entry, below);
    this.changed();
  }

  /** The view reports that an entry stands in its place: what it replaced is no longer needed behind it. */
  arrived(entry: Entry): void {
    if (entry.phase !== 'arriving') return;
    entry.phase = 'here';
    this.changed();
  }

  /** The view reports that an entry has left the screen. */
  gone(entry: Entry): void {
    this.entries = this.entries.filter((one) => one !== entry);
    this.notify();
  }

  /** Whether a page that has arrived hides this one completely. */
  isHidden(entry: Entry): boolean {
    const above = this.entries.slice(this.entries.indexOf(entry) + 1);
    return above.some((one) => one.phase === 'here' && one.spec.kind === 'page' && !one.spec.seeThrough);
  }

  private add(spec: EntrySpec): Entry {
    const entry = new Entry(this, ++this.count, spec);
    this.entries = [...this.entries, entry];
    return entry;
  }

  private closeAll(entries: Entry[]): void {
    // What nobody saw goes without a motion.
    const unseen = new Set(entries.filter((entry) => !entry.isVisible.value));
    for (const entry of entries.reverse()) {
      entry.finish();
      for (const observer of this.observers) observer.didPop?.(entry, this.top);
    }
    this.entries = this.entries.filter((entry) => !unseen.has(entry));
    this.changed();
  }

  private changed(): void {
    this.entries = this.entries.filter((entry) => entry.isOpen || !this.isHidden(entry));
    const top = this.top;
    let visible = true;
    for (const entry of this.stack.reverse()) {
      entry.isCurrent.value = entry === top;
      entry.isVisible.value = visible;
      if (entry.spec.kind === 'page' && !entry.spec.enlarges) visible = false;
    }
    for (const entry of this.entries) {
      if (entry.isOpen) continue;
      entry.isCurrent.value = false;
      entry.isVisible.value = false;
    }
    this.notify();
  }
}

export const navigator = new Navigator();
