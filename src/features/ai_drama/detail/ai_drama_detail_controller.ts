/*
 * Loads one drama by its id, keeps either its details or an error text, and opens the player with
 * what it has loaded.
 */
import { AiDramaApiRepository } from '@/core/services/api/api_ai_drama';
import { Store } from '@/core/state/notifier';
import { Questions } from '@/core/state/questions';
import { noAnswer } from '@/domain/api_answer';
import { AiDramaDetail } from '@/domain/models/ai_drama/detail';
import { AiDramaNav } from '@/shared/dramas/ai_drama_nav';

interface DetailState {
  detail: AiDramaDetail | undefined;
  error: string;
}

/** One drama as the service tells of it now. */
export class AiDramaDetailController extends Store<DetailState> {
  private readonly questions = new Questions();

  constructor(private readonly dramaId: number) {
    super({ detail: undefined, error: '' });
  }

  /** What is shown stays until there is an answer. */
  async load(): Promise<void> {
    // Ids start at 1; a smaller one is refused without a request.
    if (this.dramaId < 1) return this.set({ error: '参数错误，无法查看短剧' });
    this.set({ error: '' });
    const counts = this.questions.ask();
    const { code, data, error } = await AiDramaApiRepository.getDetail(this.dramaId);
    // An answer that no longer counts, or that arrives after dispose, is dropped.
    if (!counts() || this.disposed) return;
    const detail = code === 1 ? AiDramaDetail.tryParse(data) : undefined;
    // The id must match. This also catches details that could not be parsed, as undefined equals
    // no id.
    if (detail?.drama.id === this.dramaId) return this.set({ detail });
    // Without any answer, details already shown stay; a real refusal or bad data removes them.
    if (code === noAnswer && this.state.detail) return;
    const reason = code === 1 ? '短剧详情数据异常' : `内容暂不可用：${error || '请稍后重试'}`;
    this.set({ detail: undefined, error: reason });
  }

  play(episodeNo?: number): void {
    const { detail } = this.state;
    // Does nothing until the details are there.
    if (detail) void AiDramaNav.toPlayer(detail.drama, episodeNo);
  }
}
