import type { GuestAnswer, GuestQuestion } from '../../contract/guests';
import { host } from '../../host';

/** A view whose pages may ask. */
export interface Asked {
  readonly id: string;
  answer(question: GuestQuestion): Promise<GuestAnswer>;
  rejoin(): Promise<void>;
}

/**
 * Hears the scripts that stand still in embedded pages. Their questions come by way of the host, since an engine
 * passes no message on from a page that waits.
 */
class QuestionDesk {
  private readonly views = new Map<string, Asked>();
  private ending: AbortController | undefined;

  add(view: Asked): void {
    this.views.set(view.id, view);
    if (!this.ending) void this.listen();
  }

  remove(view: Asked): void {
    this.views.delete(view.id);
    if (this.views.size > 0) return;
    this.ending?.abort();
    this.ending = undefined;
  }

  private async listen(): Promise<void> {
    const ending = new AbortController();
    this.ending = ending;
    while (!ending.signal.aborted) {
      try {
        await host.guests.listen({ signal: ending.signal, onQuestion: (question) => void this.answer(question) });
      } catch {
        // The link is on its way back; the next calls wait for it.
        await new Promise((done) => setTimeout(done, 200));
        for (const view of this.views.values()) void view.rejoin();
      }
    }
  }

  private async answer(question: GuestQuestion): Promise<void> {
    const view = this.views.get(question.view);
    const answer = view ? await view.answer(question).catch(() => null) : null;
    await host.guests.answer(question.id, answer).catch(() => {});
  }
}

export const answerQuestions = new QuestionDesk();
