/*
 * Holds one companion's details and the actions that start from them: collecting, editing and
 * chatting. It begins with the role handed over by the caller, and load replaces that with the
 * fuller one for public roles. The heart and its count stand beside the role in the state, because
 * a details answer and a heart answer can overtake each other; questions decides which of them
 * counts.
 */
import type { Errand } from '@/core/router/errand';
import { navigator } from '@/core/router/navigator';
import { AIAPI } from '@/core/services/api/api_ai';
import { Store } from '@/core/state/notifier';
import { Questions } from '@/core/state/questions';
import { LogService } from '@/core/utils/log_service';
import { CompanionRepository } from '@/data/repositories/companion_repository';
import type { AIRole } from '@/domain/models/companion';
import { looseInt } from '@/domain/parse';
import { ToastService } from '@/kit/toast/toast_service';
import { ensureAIAccess } from '../access/ensure_ai_access';

interface RoleDetailState {
  role: AIRole;
  isCollected: boolean;
  collectCount: number;
  /** The service is being told of the heart. */
  collecting: boolean;
}

const stateOf = (role: AIRole) => ({
  role,
  isCollected: role.is_collected,
  collectCount: role.collect_count,
});

export class RoleDetailController extends Store<RoleDetailState> {
  private readonly questions = new Questions();

  constructor(
    role: AIRole,
    /** An own role was changed: the list from which it was opened knows it anew. */
    private readonly onOwnSaved: () => void,
  ) {
    super({ ...stateOf(role), collecting: false });
  }

  private get isPublic(): boolean {
    return this.state.role.is_public === 1;
  }

  /** Own roles come whole; of a public one the service knows more. */
  async load(): Promise<void> {
    if (!this.isPublic) return;
    // Asked before the request, so that a heart answered in the meantime can outdate it.
    const counts = this.questions.ask();
    try {
      const role = await CompanionRepository.detail(this.state.role.id);
      // If the heart was answered while the details were under way, counts() is false: the role is
      // renewed, but isCollected and collectCount keep what the heart's answer set.
      if (role) this.set(counts() ? stateOf(role) : { role });
    } catch (error) {
      LogService.instance.warning('AI角色详情加载失败', error);
    }
  }

  async toggleCollect(): Promise<void> {
    if (this.state.collecting) return;
    this.set({ collecting: true });
    const { code, data, error } = await AIAPI.roleCollect(this.state.role.id);
    // Done whether or not the heart succeeded, and before the new values are set, so details asked
    // for earlier can no longer overwrite them.
    this.questions.outdate();
    this.set({ collecting: false });
    if (code === 1)
      this.set({
        isCollected: data?.is_collected === true,
        collectCount: looseInt(data?.collect_count) ?? this.state.collectCount,
      });
    else if (!this.disposed) ToastService.error(error || '操作失败，请稍后重试');
  }

  async edit(): Promise<void> {
    // A falsy result means that the editor was left without saving, so nothing is loaded or
    // reported.
    if (!(await navigator.push('/ai/role_create', this.state.role)) || this.disposed) return;
    if (this.isPublic) await this.load();
    else this.onOwnSaved();
  }

  async startChat(errand: Errand): Promise<void> {
    const { role } = this.state;
    const isFree = await ensureAIAccess(errand, `开通 AI 女友权益后即可和 ${role.nickname} 开始专属聊天`);
    // The access check may take a while; if the page was closed meanwhile, no chat is opened over
    // whatever is shown by then.
    if (isFree && !this.disposed) void navigator.push('/ai/session_list', role);
  }
}
