import { useState } from 'react';
import { ValueNotifier } from '../state/notifier';
import { useValue } from '../state/use_store';
import { navigator } from './navigator';
import { useVisibilityNotifier } from './page';

/**
 * What a tap asks of the service before it opens something: one question at a time, given up by whoever goes elsewhere
 * meanwhile. Its value is true while it asks, for the button to show.
 */
export class Errand extends ValueNotifier<boolean> {
  constructor(private readonly isVisible = new ValueNotifier(true)) {
    super(false);
  }

  /** Resolves with undefined where nothing is to open: the person has gone on, or an earlier tap is still asking. */
  async ask<T>(question: () => Promise<T>): Promise<T | undefined> {
    if (this.value) return undefined;
    const place = navigator.top;
    const stops: (() => void)[] = [];
    const left = new Promise<undefined>((resolve) => {
      const look = () => {
        if (navigator.top !== place || !this.isVisible.value) resolve(undefined);
      };
      stops.push(navigator.subscribe(look), this.isVisible.subscribe(look));
    });
    this.value = true;
    try {
      return await Promise.race([question(), left]);
    } finally {
      for (const stop of stops) stop();
      this.value = false;
    }
  }
}

/** An errand of this view; it is drawn again when the errand begins to ask and when it ends. */
export function useErrand(): Errand {
  const isVisible = useVisibilityNotifier();
  const [errand] = useState(() => new Errand(isVisible));
  useValue(errand);
  return errand;
}
