import type { PermissionName } from '../contract/phone';

/** What the phone's system asks the person, and what it gets back. */
export interface Questions {
  permission: { ask: { name: PermissionName; again: boolean }; answer: 'granted' | 'denied' };
  share: { ask: { text: string; subject?: string }; answer: boolean };
  /** Files of this computer, or pictures that already lie in the phone's gallery. */
  gallery: { ask: { accept: 'image' | 'video'; limit: number }; answer: File[] };
  camera: { ask: { mode: 'photo' | 'video'; maxSeconds: number }; answer: File | null };
  /** Stands in for a camera that the computer does not have. */
  camera_file: { ask: { accept: 'image' | 'video' | 'any' }; answer: File | null };
  settings: { ask: object; answer: undefined };
  /** What an embedded page's script says or asks where the client leaves it to the system. */
  page: { ask: { kind: 'alert' | 'confirm' | 'prompt'; text: string; value: string }; answer: string | null };
  install: { ask: { path: string }; answer: undefined };
}

export type QuestionKind = keyof Questions;

export interface Question<K extends QuestionKind = QuestionKind> {
  id: number;
  kind: K;
  ask: Questions[K]['ask'];
  answer(value: Questions[K]['answer']): void;
  /** Closed without an answer. */
  dismiss(): void;
}
