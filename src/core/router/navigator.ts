import type { ReactNode } from 'react';
import { Application } from '../foundation/event_bus';
import { BottomNavTo } from '../foundation/events';
import { ChangeNotifier, ValueNotifier } from '../state/notifier';
import { tabOf } from './home_tabs';
import type { Given, ResultOf, RouteName } from './routes';

export type Transition = 'slide' | 'slide_up' | 'fade' | 'none';
type EntryKind = 'page' | 'dialog' | 'sheet';

export interface EntrySpec {
  kind: EntryKind;
  /** A route name, or a short name for a dialog or sheet. */
  name: string;
  args?: unknown;
  transition?: Transition;
  /**
   * False for what has to be answered: only its own handle closes it, neither the back gesture nor the page on which
   * it stands. True unless said otherwise.
   */
  dismissible?: boolean;
  /** A tap beside it closes it; true for sheets and false for dialogs unless said otherwise. */
  closesBeside?: boolean;
  /** How dark a dialog or sheet makes what lies beneath, from 0 to 1; the usual shade without. */
  shade?: number;
  /** Milliseconds before a dialog shows. What is over by then has never been seen. */
  showsAfter?: number;
  /** A page that does not cover everything: what lies beneath stays drawn, though it counts as covered. */
  seeThrough?: boolean;
  /** A page that only shows something of the one beneath it larger: that one still counts as visible. */
  enlarges?: boolean;
  view: (entry: Entry) => ReactNode;
}

/** One page, dialog or sheet on the stack. It is closed by this handle, never by being "whatever is on top". */
export class Entry<Result = unknown> {
  /** Resolves with what it was closed with, or whatever took its place; undefined when it was dismissed. */
  readonly result: Promise<Result | undefined>;
  private settle!: (result: Result | undefined) => void;
  /** True while nothing lies over it. */
  readonly isCurrent = new ValueNotifier(true);
  /** True while no page covers it; a dialog or sheet above leaves it visible. */
  readonly isVisible = new ValueNotifier(true);
  /** The colour that this page wants for the icons of the status bar; undefined follows the theme. */
  readonly barIcons = new ValueNotifier<'light' | 'dark' | undefined>(undefined);
  /** `arriving` and `leaving` last until the view reports that the motion has ended. */
  phase: 'arriving' | 'here' | 'leaving' = 'arriving';
  /** What it was closed with. */
  answer: Result | undefined;
  /** Asked before the back gesture closes this entry: false keeps it. */
  backGuard: (() => boolean | Promise<boolean>) | undefined;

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
    if (this.isOpen) this.answer = result;
    this.navigator.remove(this as Entry, result);
  }

  /** Puts another page in the place of this one. Whoever waits for this one's result gets the other's. */
  replace<Name extends RouteName>(name: Name, ...[args]: Given<Name>): void {
    this.navigator.exchange(this as Entry, name, args);
  }

  /** The same for a page that may lie beneath already: the way back does not lead through it a second time. */
  leadTo<Name extends RouteName>(name: Name, ...[args]: Given<Name>): void {
    this.navigator.exchangeUpTo(this as Entry, name, args);
  }

  /** Called by the navigator only. */
  finish(result?: Result | Promise<Result | undefined>): void {
    this.phase = 'leaving';
    this.settle(result as Result);
  }
}

export interface NavigationObserver {
  didPush?(entry: Entry, below: Entry | undefined): void;
  didPop?(entry: Entry, below: Entry | undefined): void;
}

/** What the client's table of pages tells. */
interface RouteTable {
  /** Turns a name into a page. */
  page(name: string, args: unknown): EntrySpec;
  /** A page as a tab of the home shell. */
  tab(name: string): ReactNode;
  /** Loads a page's code before it is needed. */
  prefetch(name: string): Promise<void>;
  /** Whether a link of the service, an advertisement or a web page may name this page. */
  isOpenToLinks(name: string): Promise<boolean>;
}

const usualShade = 0.54;

export interface Darkness {
  /** From 0 to 1: as dark as the darkest of them wants it. */
  dark: number;
  /** The same without the topmost. */
  rest: number;
  showsAfter: number;
}

const noTable = (name: string): never => {
  throw new Error(`No route table for ${name}`);
};

/** A page is never asked to stay: whoever leaves it behind knows why. */
const mustStay = ({ spec }: Entry): boolean => spec.kind !== 'page' && spec.dismissible === false;

/** The pages that a start leads through and to: behind them there is nothing. */
const isBottom = ({ name }: Entry): boolean => name === '/' || name === '/ad' || name.startsWith('/index');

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
  push<Name extends RouteName>(name: Name, ...[args]: Given<Name>): Promise<ResultOf<Name> | undefined> {
    return this.open<ResultOf<Name>>(this.routes.page(name, args)).result;
  }

  /** Opens the page that a link of the service, an advertisement or a web page names; false when it may not. */
  async follow(name: string): Promise<boolean> {
    if (!(await this.routes.isOpenToLinks(name))) return false;
    const isHome = (entry: Entry) => entry.name.startsWith('/index');
    const tab = tabOf(name);
    // A second home, or one of its pages without the bar, would have no way on but back.
    if ((tab !== undefined || name.startsWith('/index')) && this.stack.some(isHome)) {
      this.popUntil(isHome);
      if (tab !== undefined) Application.eventBus.fire(new BottomNavTo(tab));
    } else this.open(this.routes.page(name, undefined));
    return true;
  }

  open<Result = unknown>(spec: EntrySpec): Entry<Result> {
    const below = this.top;
    const entry = this.add(spec);
    for (const observer of this.observers) observer.didPush?.(entry, below);
    this.changed();
    return entry as Entry<Result>;
  }

  /** Resolves when no film fills the whole phone: whatever opens by itself waits for that. */
  async untilSmall(): Promise<void> {
    const isLarge = () => this.stack.some(({ spec }) => spec.enlarges);
    if (!isLarge()) return;
    await new Promise<void>((resolve) => {
      const stop = this.subscribe(() => {
        if (isLarge()) return;
        stop();
        resolve();
      });
    });
  }

  /** Closes from the top down until the test holds or one entry is left; what has to be answered stays and isn't asked. */
  popUntil(test: (entry: Entry) => boolean): void {
    const stack = this.stack;
    const kept = Math.max(
      stack.findLastIndex((entry) => !mustStay(entry) && test(entry)),
      0,
    );
    this.closeAll(stack.slice(kept + 1).filter((entry) => !mustStay(entry)));
  }

  /** Closes everything but what has to be answered, and opens one page beneath that. */
  reset<Name extends RouteName>(name: Name, ...[args]: Given<Name>): void {
    const old = this.stack.filter((entry) => !mustStay(entry));
    const staying = this.stack.filter(mustStay);
    this.add(this.routes.page(name, args), staying[0]);
    this.closeAll(old);
  }

  /** Called by the entry that gives its place away. */
  exchange(old: Entry, name: string, args: unknown): void {
    if (!old.isOpen || !this.entries.includes(old)) return;
    const above = this.standingOn(old);
    // It also covers what is still leaving.
    const staying = this.entries
      .slice(this.entries.indexOf(old) + 1)
      .find((entry) => entry.isOpen && !above.includes(entry));
    const entry = this.add(this.routes.page(name, args), staying);
    old.finish(entry.result);
    for (const dialog of above) dialog.finish();
    this.changed();
  }

  /** Called by the entry that gives its place away. A page of that name beneath it goes, with what was opened over it. */
  exchangeUpTo(old: Entry, name: string, args: unknown): void {
    const beneath = this.stack.slice(0, this.stack.indexOf(old));
    const copy = beneath.findIndex((entry) => entry.name === name);
    this.exchange(old, name, args);
    if (copy >= 0) this.closeAll(beneath.slice(copy).filter((entry) => !mustStay(entry)));
  }

  /** The back gesture. False when nothing is left to close. */
  async back(): Promise<boolean> {
    const top = this.top;
    if (!top) return false;
    if (top.backGuard && !(await top.backGuard())) return true;
    if (top.spec.dismissible === false) return true;
    if (!top.isOpen) return true;
    if (!this.canPop && isBottom(top)) return false;
    top.close();
    return true;
  }

  remove(entry: Entry, result?: unknown): void {
    if (!entry.isOpen || !this.entries.includes(entry)) return;
    // A start without a service may lead past the home: behind its last page the client begins anew.
    const isLastPage =
      entry.spec.kind === 'page' && !this.stack.some((one) => one !== entry && one.spec.kind === 'page');
    if (isLastPage && !isBottom(entry)) {
      this.exchange(entry, '/', undefined);
      return;
    }
    const above = this.standingOn(entry);
    entry.finish(result);
    for (const dialog of above) dialog.finish();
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

  /** Whether it is on its way out. A page that was replaced waits beneath its successor until that one has arrived. */
  leaves(entry: Entry): boolean {
    if (entry.isOpen || entry.spec.kind !== 'page') return !entry.isOpen;
    const above = this.entries.slice(this.entries.indexOf(entry) + 1);
    return !above.some((one) => one.isOpen && one.spec.kind === 'page');
  }

  /** Whether it is the page over which another one is just coming. */
  isBeingCovered(entry: Entry): boolean {
    if (entry.spec.kind !== 'page' || this.leaves(entry)) return false;
    return this.pageOver(entry)?.phase === 'arriving';
  }

  /** How the dialogs and sheets that are open over an entry darken it. */
  darknessOver(entry: Entry): Darkness {
    const next = this.pageOver(entry);
    const above = this.entries.slice(this.entries.indexOf(entry) + 1, next && this.entries.indexOf(next));
    // What opens over a page that slides away stands on the one beneath.
    const open = this.leaves(entry) ? [] : above.filter(({ isOpen }) => isOpen);
    const shades = open.map(({ spec }) => spec.shade ?? usualShade);
    const [dark, rest] = [Math.max(0, ...shades), Math.max(0, ...shades.slice(0, -1))];
    return { dark, rest, showsAfter: dark > rest ? (open.at(-1)!.spec.showsAfter ?? 0) : 0 };
  }

  /** The next page, but for those that slide away. */
  private pageOver(entry: Entry): Entry | undefined {
    const above = this.entries.slice(this.entries.indexOf(entry) + 1);
    return above.find((one) => one.spec.kind === 'page' && !this.leaves(one));
  }

  private add(spec: EntrySpec, before?: Entry): Entry {
    const entry = new Entry(this, ++this.count, spec);
    const place = before ? this.entries.indexOf(before) : this.entries.length;
    this.entries = this.entries.toSpliced(place, 0, entry);
    return entry;
  }

  /** The dialogs and sheets that a page takes with it when it goes. */
  private standingOn(page: Entry): Entry[] {
    if (page.spec.kind !== 'page') return [];
    const above = this.entries.slice(this.entries.indexOf(page) + 1);
    const next = above.findIndex((entry) => entry.spec.kind === 'page');
    return above.slice(0, next < 0 ? undefined : next).filter((entry) => entry.isOpen && !mustStay(entry));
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
