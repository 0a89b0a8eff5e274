import { ValueNotifier } from '@/core/state/notifier';
import { PlatformFailure } from '../contract/failure';
import type {
  Connectivity,
  Handover,
  Haptic,
  LifecycleState,
  MethodChannel,
  Orientation,
  PermissionAnswer,
  PermissionName,
  Phone,
  PickedFile,
  PictureWish,
  RecordEntry,
} from '../contract/phone';
import { opensOutside } from '../contract/system';
import type { EmbeddedWebView, WebViewOptions } from '../contract/web_view';
import type { Keys } from '../guest/messages';
import { host } from '../host';
import { Channel, type ClientCall, type NativeComponent } from './channel';
import type { Question, QuestionKind, Questions } from './questions';
import { ScriptedWebView } from './web_view/scripted_web_view';

/** What the machine under the phone can really do; without it the phone only keeps its record. */
export interface Device {
  haptic(kind: Haptic): void;
  keepScreenOn(on: boolean): void;
  copy(text: string): Promise<void>;
  paste(): Promise<string>;
  openOutside(url: string): Promise<boolean>;
  store(file: File): Promise<PickedFile>;
  /** The picture within the wished size, as JPEG. */
  fit(file: File, wish: PictureWish): Promise<File>;
  createWebView(options: WebViewOptions): EmbeddedWebView;
  restart(handover: Handover): Promise<void>;
  openCamera(element: HTMLVideoElement, standIn: () => Promise<File | null>): ReturnType<Phone['openCamera']>;
}

interface PhoneOptions {
  device?: Partial<Device>;
  /** Answers that need no person. */
  permissions?: Partial<Record<PermissionName, PermissionAnswer>>;
  /** What the system's questions are answered with while no person sees them. */
  answers?: { [K in QuestionKind]?: Questions[K]['answer'] };
  components?: Record<string, NativeComponent>;
  handover?: Handover;
  /** How long the keyboard takes to come and go, in milliseconds. */
  keyboardMotion?: number;
}

/** A field that the phone's keyboard types into. */
export interface TypedField {
  keys: Keys;
  press(key: string): void;
}

const order: LifecycleState[] = ['resumed', 'inactive', 'hidden', 'paused', 'detached'];

/** The phone as the client, its frame and the tests see it. Runs without a browser, where nobody is asked. */
export class SimulatedPhone implements Phone {
  readonly lifecycle = new ValueNotifier<LifecycleState>('resumed');
  readonly connectivity = new ValueNotifier<Connectivity>('wifi');
  tellsMobileData = false;
  readonly insets = new ValueNotifier({ top: 0, bottom: 0 });
  readonly keyboard = new ValueNotifier(0);
  readonly ownKeys = new ValueNotifier<(() => void) | undefined>(undefined);
  readonly orientation = new ValueNotifier<Orientation>('portrait');
  readonly systemBars = new ValueNotifier<{ icons: 'light' | 'dark'; visible: boolean }>({
    icons: 'dark',
    visible: true,
  });
  readonly brightness = new ValueNotifier(1);
  /** The client has closed itself. */
  readonly closed = new ValueNotifier(false);
  readonly record: RecordEntry[] = [];

  /** What the system asks the person now, the oldest first; the frame draws the first. */
  readonly questions = new ValueNotifier<readonly Question[]>([]);
  /** What the system shows for a moment: an address opened in another application, or a text message. */
  readonly notice = new ValueNotifier<{ url: string; opened: boolean } | { text: string } | undefined>(undefined);
  /** Set while a game wants its floating menu: calls the game's page. */
  readonly gameMenu = new ValueNotifier<ClientCall | undefined>(undefined);
  readonly permissions = new ValueNotifier<Partial<Record<PermissionName, PermissionAnswer>>>({});
  /** True while there is a screen on which a person can answer. */
  attended = false;
  keyboardHeight = 300;
  /** The last that had the focus. */
  readonly field = new ValueNotifier<TypedField | undefined>(undefined);

  readonly device: Partial<Device>;
  private readonly answers: NonNullable<PhoneOptions['answers']>;
  private readonly pressure = new Set<() => void>();
  private readonly channels = new Map<string, Channel>();
  private readonly picks: (File[] | null)[] = [];
  private readonly asked = new Map<PermissionName, Promise<PermissionAnswer>>();
  private isPicking = false;
  private allowed: Orientation[] = ['portrait', 'landscape'];
  private held: Orientation | undefined;
  private count = 0;
  private clockAhead = 0;

  constructor(private readonly options: PhoneOptions = {}) {
    this.device = options.device ?? {};
    this.answers = { permission: 'granted', share: true, ...options.answers };
    this.permissions.value = options.permissions ?? {};
    for (const notifier of ['systemBars', 'brightness'] as const)
      this[notifier].subscribe(() => this.note(notifier, this[notifier].value));
  }

  // ---------- The hand that moves the phone ----------

  /** Passes through the states on the way, as a phone does. */
  moveTo(state: LifecycleState): void {
    const to = order.indexOf(state);
    for (let at = order.indexOf(this.lifecycle.value); at !== to; ) {
      at += Math.sign(to - at);
      this.lifecycle.value = order[at]!;
    }
  }

  warnOfMemory(): void {
    for (const listener of [...this.pressure]) listener();
  }

  /**
   * How the person holds the phone: the screen turns with it wherever the client allows both ways. Undefined for a
   * drawn phone, which lies as it was last turned.
   */
  hold(to: Orientation | undefined): void {
    this.held = to;
    if (to) this.turn(to);
  }

  turn(to: Orientation = this.orientation.value === 'portrait' ? 'landscape' : 'portrait'): void {
    if (this.allowed.includes(to)) this.orientation.value = to;
  }

  setClock(now: number): void {
    this.clockAhead = now - Date.now();
  }

  setPermission(name: PermissionName, answer: PermissionAnswer | undefined): void {
    this.permissions.value = { ...this.permissions.value, [name]: answer };
  }

  /** The next picker or camera gets these files; null stands for a person who picks nothing. */
  pick(files: File[] | null): void {
    this.picks.push(files);
  }

  ask<K extends QuestionKind>(
    kind: K,
    ask: Questions[K]['ask'],
    dismissed: Questions[K]['answer'],
  ): Promise<Questions[K]['answer']> {
    if (!this.attended) return Promise.resolve((this.answers[kind] as Questions[K]['answer']) ?? dismissed);
    return new Promise((resolve) => {
      const id = ++this.count;
      const settle = (value: Questions[K]['answer']) => {
        this.questions.value = this.questions.value.filter((one) => one.id !== id);
        resolve(value);
      };
      const question: Question<K> = { id, kind, ask, answer: settle, dismiss: () => settle(dismissed) };
      this.questions.value = [...this.questions.value, question as unknown as Question];
    });
  }

  /** The back gesture reaches the system's own surfaces first; true when one of them took it. */
  goBack(): boolean {
    const question = this.questions.value[0];
    if (question) question.dismiss();
    else if (this.keyboard.value > 0) this.keyboard.value = 0;
    else if (this.ownKeys.value) this.ownKeys.value();
    else return false;
    return true;
  }

  // ---------- What the client asks ----------

  onMemoryPressure(listener: () => void): () => void {
    this.pressure.add(listener);
    return () => this.pressure.delete(listener);
  }

  showKeyboard(): Promise<void> {
    return this.moveKeyboard(this.keyboardHeight);
  }

  hideKeyboard(): Promise<void> {
    return this.moveKeyboard(0);
  }

  private async moveKeyboard(height: number): Promise<void> {
    if (this.keyboard.value === height) return;
    this.keyboard.value = height;
    if (this.options.keyboardMotion) await new Promise((done) => setTimeout(done, this.options.keyboardMotion));
  }

  /** Brings the keyboard for this field, or takes it away. */
  typeInto(field: TypedField | undefined): void {
    if (field) this.field.value = field;
    void (field ? this.showKeyboard() : this.hideKeyboard());
  }

  /** The same once this field has lost the focus; another may have it already. */
  stopTyping(field: TypedField): void {
    if (this.field.value === field) void this.hideKeyboard();
  }

  allowOrientations(orientations: Orientation[]): void {
    this.note('orientations', orientations);
    this.allowed = orientations.length > 0 ? orientations : ['portrait', 'landscape'];
    if (this.held) this.turn(this.held);
    if (!this.allowed.includes(this.orientation.value)) this.orientation.value = this.allowed[0]!;
  }

  keepScreenOn(on: boolean): void {
    this.note('keep_screen_on', on);
    this.device.keepScreenOn?.(on);
  }

  haptic(kind: Haptic): void {
    this.note('haptic', kind);
    this.device.haptic?.(kind);
  }

  async copy(text: string): Promise<void> {
    await this.device.copy?.(text);
    this.clipboard = text;
    this.note('copy', text);
  }

  private clipboard = '';

  async paste(): Promise<string> {
    return (await this.device.paste?.()) ?? this.clipboard;
  }

  async share(content: { text: string; subject?: string }): Promise<boolean> {
    this.note('share', content);
    return this.ask('share', content, true);
  }

  canOpen(url: string): boolean {
    return opensOutside(url);
  }

  async openOutside(url: string): Promise<boolean> {
    if (!this.canOpen(url)) return false;
    this.note('open_outside', url);
    return (await this.device.openOutside?.(url)) ?? true;
  }

  async permission(name: PermissionName): Promise<PermissionAnswer> {
    const known = this.permissions.value[name];
    if (known && (known !== 'denied' || !this.attended)) return known;
    // Whoever asks meanwhile gets the same answer.
    let asked = this.asked.get(name);
    if (!asked) {
      asked = this.askFor(name, known).finally(() => this.asked.delete(name));
      this.asked.set(name, asked);
    }
    return asked;
  }

  private async askFor(name: PermissionName, known: PermissionAnswer | undefined): Promise<PermissionAnswer> {
    const answer = await this.ask('permission', { name, again: known === 'denied' }, 'denied');
    // A second refusal is final, as on a phone: from then on only the settings change it.
    const kept = answer === 'denied' && known === 'denied' ? 'permanently_denied' : answer;
    this.setPermission(name, kept);
    this.note('permission', { name, answer: kept });
    return kept;
  }

  openSettings(): void {
    this.note('open_settings');
    void this.ask('settings', {}, undefined);
  }

  async pickPictures(wish: PictureWish = {}): Promise<PickedFile[]> {
    const limit = wish.many ? (wish.limit ?? 99) : 1;
    const picked = await this.choose('image', wish.source, limit, 0);
    wish.onChosen?.();
    const stored: PickedFile[] = [];
    for (const file of picked.filter(wish.fits ?? (() => true))) {
      if (stored.length === limit) {
        wish.onTooMany?.();
        break;
      }
      const resized = wish.maxWidth || wish.maxHeight || wish.quality;
      // A moving picture would stand still after the change.
      const isFitted = resized && this.device.fit && file.type !== 'image/gif';
      const fitted = isFitted ? await this.device.fit!(file, wish).catch(() => undefined) : file;
      if (fitted) stored.push(await this.store(fitted));
      else wish.onUnreadable?.(file.name);
    }
    return stored;
  }

  async pickVideo(wish: Parameters<Phone['pickVideo']>[0] = {}): Promise<PickedFile | null> {
    const [picked] = await this.choose('video', wish.source, 1, wish.maxSeconds ?? 0);
    wish.onChosen?.();
    return picked ? this.store(picked) : null;
  }

  private async choose(
    accept: 'image' | 'video',
    source: 'gallery' | 'camera' = 'gallery',
    limit: number,
    maxSeconds: number,
  ): Promise<File[]> {
    this.note('pick', { accept, source });
    if (this.picks.length > 0) return this.picks.shift() ?? [];
    // The second tap of a double one opens no second gallery or camera.
    if (this.isPicking) return [];
    this.isPicking = true;
    try {
      return await this.openPicker(accept, source, limit, maxSeconds);
    } finally {
      this.isPicking = false;
    }
  }

  private async openPicker(
    accept: 'image' | 'video',
    source: 'gallery' | 'camera',
    limit: number,
    maxSeconds: number,
  ): Promise<File[]> {
    if (source === 'gallery') return this.ask('gallery', { accept, limit }, []);
    await this.needCamera();
    const taken = await this.ask('camera', { mode: accept === 'image' ? 'photo' : 'video', maxSeconds }, null);
    return taken ? [taken] : [];
  }

  private async store(file: File): Promise<PickedFile> {
    if (this.device.store) return this.device.store(file);
    const path = pickedPath(file.name);
    await host.files.write(path, new Uint8Array(await file.arrayBuffer()));
    return { path, name: file.name, type: file.type, size: file.size };
  }

  async openCamera(element: HTMLVideoElement): ReturnType<Phone['openCamera']> {
    this.note('open_camera');
    await this.needCamera();
    if (!this.device.openCamera) throw new PlatformFailure('not_found', 'There is no camera');
    const standIn = async () =>
      this.picks.length > 0 ? (this.picks.shift()?.[0] ?? null) : this.ask('camera_file', { accept: 'any' }, null);
    const camera = await this.device.openCamera(element, standIn);
    return {
      close: camera.close,
      torch: (on) => {
        this.note('torch', on);
        camera.torch(on);
      },
    };
  }

  private async needCamera(): Promise<void> {
    if ((await this.permission('camera')) !== 'granted') throw new PlatformFailure('refused', 'No right to the camera');
  }

  async saveToGallery(picture: Uint8Array, type: string): Promise<boolean> {
    const extension = /^image\/([a-z]+)/.exec(type)?.[1]?.replace('jpeg', 'jpg') ?? 'png';
    const path = `/gallery/${new Date(this.now()).toISOString().replaceAll(/[:.]/g, '-')}-${++this.count}.${extension}`;
    this.note('save_to_gallery', { path, type, size: picture.byteLength });
    return host.files.write(path, picture).then(
      () => true,
      () => false,
    );
  }

  channel(name: string): MethodChannel {
    let channel = this.channels.get(name);
    if (!channel) {
      channel = new Channel(this, name, this.options.components?.[name]);
      this.channels.set(name, channel);
    }
    return channel;
  }

  createWebView(options: WebViewOptions = {}): EmbeddedWebView {
    return this.device.createWebView?.(options) ?? new ScriptedWebView(options);
  }

  exit(): void {
    this.note('exit');
    this.moveTo('detached');
    this.closed.value = true;
  }

  async restart(handover: Handover): Promise<void> {
    this.note('restart', handover.words);
    await this.device.restart?.(handover);
  }

  get handover(): Handover | undefined {
    return this.options.handover;
  }

  now(): number {
    return Date.now() + this.clockAhead;
  }

  note(kind: string, value?: unknown): void {
    this.record.push(value === undefined ? { kind, at: this.now() } : { kind, value, at: this.now() });
    // A phone runs for days.
    if (this.record.length > 2000) this.record.splice(0, 1000);
  }
}

/** In characters, each of up to four bytes; names on a phone end at 255 bytes. */
const longestName = 50;

/** Every picked file has a directory of its own, so that equal names never meet. */
export function pickedPath(name: string): string {
  const plain = name.replaceAll(/[^\p{L}\p{N}._-]+/gu, '_').replace(/^\.+/, '') || 'file';
  // Its end tells the type, and others add to it.
  return `/temporary/picked/${crypto.randomUUID()}/${[...plain].slice(-longestName).join('')}`;
}

export const createPhone = (options?: PhoneOptions): SimulatedPhone => new SimulatedPhone(options);
