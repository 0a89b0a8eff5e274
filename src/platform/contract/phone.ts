import type { ValueNotifier } from '@/core/state/notifier';
import type { EmbeddedWebView, WebViewOptions } from './web_view';

export type LifecycleState = 'resumed' | 'inactive' | 'hidden' | 'paused' | 'detached';
export type Orientation = 'portrait' | 'landscape';
export type Connectivity = 'wifi' | 'mobile' | 'none';
export type PermissionName = 'camera' | 'photos' | 'storage' | 'install' | 'notifications' | 'microphone';
export type PermissionAnswer = 'granted' | 'denied' | 'permanently_denied';
export type Haptic = 'selection' | 'light' | 'medium' | 'heavy';

export interface PickedFile {
  /** A path of the phone, below `/temporary`. */
  path: string;
  name: string;
  type: string;
  size: number;
}

interface FileWish {
  source?: 'gallery' | 'camera';
  /** The person has chosen; what they chose is on its way. */
  onChosen?: () => void;
}

export interface PictureWish extends FileWish {
  many?: boolean;
  /** At most this many when `many` is set. */
  limit?: number;
  /** Others are left out, and take nobody's place. */
  fits?: (picture: Pick<PickedFile, 'type' | 'size'>) => boolean;
  /** More were picked than the limit allows. */
  onTooMany?: () => void;
  /** Gets the name of each that can't be changed to this size because it is no picture; the others come all the same. */
  onUnreadable?: (name: string) => void;
  maxWidth?: number;
  maxHeight?: number;
  /** JPEG quality, 1 to 100; without any of these three the file comes unchanged. */
  quality?: number;
}

/** A native component outside of this client, reached by name. */
export interface MethodChannel {
  invoke<T = unknown>(method: string, args?: unknown): Promise<T>;
  /** Answers what the component calls here; one handler at a time, undefined removes it. */
  handle(handler: ((method: string, args: unknown) => unknown) | undefined): void;
}

/** Something that the client asked of the device, in the order it happened. */
export interface RecordEntry {
  kind: string;
  value?: unknown;
  at: number;
}

/** What a client leaves to the one that it starts in its place. */
export interface Handover {
  /** To be said. */
  words: string;
  /** Who goes on, without what signs them in. */
  user: object;
}

/** What a phone's system does for the application that runs on it. */
export interface Phone {
  lifecycle: ValueNotifier<LifecycleState>;
  /** Calls the listener at each warning; answers the function that ends it. */
  onMemoryPressure(listener: () => void): () => void;
  connectivity: ValueNotifier<Connectivity>;
  /** Whether "wifi" is never said of mobile data: many engines can't tell them apart. */
  tellsMobileData: boolean;

  /** The part of the screen taken by the status bar and by the gesture line, in page pixels. */
  insets: ValueNotifier<{ top: number; bottom: number }>;
  /** The height that the soft keyboard takes, 0 while it is hidden. */
  keyboard: ValueNotifier<number>;
  /** Resolves when the keyboard has come or gone; the focus stays where it is. */
  showKeyboard(): Promise<void>;
  hideKeyboard(): Promise<void>;
  /** Set while keys of the client's own stand in the keyboard's place: the back gesture puts them away by this. */
  ownKeys: ValueNotifier<(() => void) | undefined>;

  orientation: ValueNotifier<Orientation>;
  /** The orientations that the client allows now; the device turns to the first when its own is not among them. */
  allowOrientations(orientations: Orientation[]): void;
  systemBars: ValueNotifier<{ icons: 'light' | 'dark'; visible: boolean }>;
  brightness: ValueNotifier<number>;
  keepScreenOn(on: boolean): void;
  haptic(kind: Haptic): void;

  copy(text: string): Promise<void>;
  /** Fails when the person refuses. */
  paste(): Promise<string>;
  /** False where it can't be shared. A sheet that was closed is the person's own choice. */
  share(content: { text: string; subject?: string }): Promise<boolean>;
  canOpen(url: string): boolean;
  /** Opens an address in another application; false when there is none for it. */
  openOutside(url: string): Promise<boolean>;

  permission(name: PermissionName): Promise<PermissionAnswer>;
  openSettings(): void;
  /** Empty when the person picked nothing; fails as `refused` without the right to the camera. */
  pickPictures(wish?: PictureWish): Promise<PickedFile[]>;
  pickVideo(wish?: FileWish & { maxSeconds?: number }): Promise<PickedFile | null>;
  /** Frames of the rear camera, drawn into the element; fails where there is no camera. */
  openCamera(element: HTMLVideoElement): Promise<{ torch(on: boolean): void; close(): void }>;
  /** Adds a picture to the photo gallery. */
  saveToGallery(picture: Uint8Array, type: string): Promise<boolean>;

  channel(name: string): MethodChannel;
  /** A foreign page inside the client; `WebView` gives it a place on the screen. */
  createWebView(options?: WebViewOptions): EmbeddedWebView;
  /** Closes the application. */
  exit(): void;
  /** Ends the client with everything that it was doing, and starts it anew. */
  restart(handover: Handover): Promise<void>;
  /** From the client that started this one; undefined after any other start. */
  readonly handover: Handover | undefined;

  /** The clock of every rule that depends on the day, a window or a countdown. */
  now(): number;

  readonly record: readonly RecordEntry[];
  /** Adds a line; toasts and opened addresses come through here too. */
  note(kind: string, value?: unknown): void;
}
