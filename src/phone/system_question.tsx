/*
 * Draws the first entry of the phone's question list with the surface registered for its kind;
 * with an empty list only `Glass` is rendered. A surface gets just the phone and its question, so
 * its answer has to go through these.
 */
import type { ComponentType } from 'react';
import { Glass } from '@/core/router/glass';
import { useValue } from '@/core/state/use_store';
import type { SimulatedPhone } from '@/platform/page/phone';
import type { Question, QuestionKind } from '@/platform/page/questions';
import { CameraQuestion } from './surfaces/camera';
import { GalleryQuestion } from './surfaces/gallery';
import { SettingsQuestion } from './surfaces/settings';
import {
  CameraFileQuestion,
  InstallQuestion,
  PageQuestion,
  PermissionQuestion,
  ShareQuestion,
} from './surfaces/small_questions';
import styles from './system_question.module.css';

export interface SurfaceProps<K extends QuestionKind> {
  phone: SimulatedPhone;
  question: Question<K>;
}

/**
 * The mapped type makes a new `QuestionKind` fail to compile until it has a surface here that
 * takes its question.
 */
const surfaces: { [K in QuestionKind]: ComponentType<SurfaceProps<K>> } = {
  permission: PermissionQuestion,
  share: ShareQuestion,
  gallery: GalleryQuestion,
  camera: CameraQuestion,
  camera_file: CameraFileQuestion,
  settings: SettingsQuestion,
  page: PageQuestion,
  install: InstallQuestion,
};

/** What the phone's system asks, above everything of the client; the oldest question first. */
export function SystemQuestion({ phone }: { phone: SimulatedPhone }) {
  const question = useValue(phone.questions)[0];
  const keyboard = useValue(phone.keyboard);
  // The cast is needed because TypeScript loses the tie between `question.kind` and the component
  // looked up by it.
  const Surface = question && (surfaces[question.kind] as ComponentType<SurfaceProps<QuestionKind>>);
  // Keyed by the question's id, the surface is mounted anew for the next question, so no state
  // carries over between two of the same kind.
  return (
    <>
      {Surface && (
        <div
          className={styles.system}
          style={{ bottom: keyboard }}
          key={question.id}
          data-testid={`system-${question.kind}`}
        >
          <Surface phone={phone} question={question} />
        </div>
      )}
      <Glass over={question} />
    </>
  );
}
