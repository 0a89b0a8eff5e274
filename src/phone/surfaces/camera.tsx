/*
 * Opens the rear camera, shows its stream in the video element and answers the question with one
 * photo or one film. The stage goes from opening to ready and, for a film, to recording; a camera
 * that cannot be opened leads to missing, where a chosen file takes the place of the shot. The
 * shutter and the time limit end a film through the same `stop` function, and the answer follows
 * when the recorder delivers its file.
 */
import { X } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { FormatUtils } from '@/core/utils/format_utils';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { rearCamera } from '@/platform/page/camera';
import type { SurfaceProps } from '../system_question';
import styles from './camera.module.css';
import { chooseFiles } from './choose_files';
import { record, snapshot } from './take';

type Stage = 'opening' | 'ready' | 'recording' | 'missing';

/** The phone's camera application: one picture, or one film no longer than wished. */
export function CameraQuestion({ question }: SurfaceProps<'camera'>) {
  const { mode, maxSeconds } = question.ask;
  const video = useRef<HTMLVideoElement>(null);
  // Set by `shoot` before the stage becomes recording, so the timer and the shutter find it there.
  // A ref serves because nothing drawn depends on it.
  const stop = useRef<() => void>(undefined);
  const [stage, setStage] = useState<Stage>('opening');
  const [seconds, setSeconds] = useState(0);

  useEffect(() => {
    let stream: MediaStream | undefined;
    // The component may go, or the mode change, while the camera is still opening. The cleanup
    // then has no stream to close yet, so the late one is closed on arrival.
    let gone = false;
    rearCamera(mode === 'video').then(
      (opened) => {
        stream = opened;
        if (gone || !video.current) return close(stream);
        video.current.srcObject = stream;
        setStage('ready');
      },
      () => setStage('missing'),
    );
    return () => {
      gone = true;
      close(stream);
    };
  }, [mode]);

  useEffect(() => {
    if (stage !== 'recording') return;
    // Seconds are measured from the start, not counted in ticks, so late ticks add no error. With
    // a limit of 15 the film is stopped at the first tick that finds 15 full seconds passed; a
    // limit of 0 means none.
    const began = Date.now();
    const timer = setInterval(() => {
      const passed = Math.floor((Date.now() - began) / 1000);
      setSeconds(passed);
      if (maxSeconds > 0 && passed >= maxSeconds) stop.current?.();
    }, 200);
    return () => clearInterval(timer);
  }, [stage, maxSeconds]);

  const shoot = async () => {
    // The second press only stops. The first call is still waiting for `recording.file` below and
    // gives the answer.
    if (stage === 'recording') return stop.current?.();
    if (mode === 'photo') return question.answer(await snapshot(video.current!));
    const recording = record(video.current!.srcObject as MediaStream);
    stop.current = recording.stop;
    setStage('recording');
    question.answer(await recording.file);
  };
  // A closed dialog yields no file, and the question stays open.
  const choose = () =>
    void chooseFiles(mode === 'photo' ? 'image' : 'video').then(([file]) => file && question.answer(file));

  return (
    <section className={styles.camera} aria-label="相机" data-theme="dark">
      <video ref={video} autoPlay playsInline muted />
      <IconButton label="关闭相机" className={styles.close} onClick={question.dismiss}>
        <Icon of={X} size={26} />
      </IconButton>
      {stage === 'missing' && (
        <div className={styles.missing}>
          <p>没有找到摄像头</p>
          <button type="button" onClick={choose}>
            {mode === 'photo' ? '选择一张照片代替' : '选择一段视频代替'}
          </button>
        </div>
      )}
      {stage === 'recording' && (
        <p className={styles.time}>
          {FormatUtils.formatDuration(seconds)}
          {maxSeconds > 0 && ` / ${FormatUtils.formatDuration(maxSeconds)}`}
        </p>
      )}
      {(stage === 'ready' || stage === 'recording') && (
        <button
          type="button"
          className={styles.shutter}
          data-mode={stage === 'recording' ? 'stop' : mode}
          aria-label={mode === 'photo' ? '拍照' : stage === 'recording' ? '停止录制' : '开始录制'}
          onClick={() => void shoot()}
        />
      )}
    </section>
  );
}

/**
 * Stopping the tracks lets go of the camera; without a stream there is nothing to do.
 */
function close(stream: MediaStream | undefined): void {
  for (const track of stream?.getTracks() ?? []) track.stop();
}
