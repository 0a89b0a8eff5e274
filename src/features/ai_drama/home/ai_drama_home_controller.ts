/*
 * Keeps the list of drama channels and the tab position that says which one is open. Loading and
 * resolving a channel both end in show, which puts a new list and a new position into the state
 * together and moves the index subscription over to that position. The open channel is carried
 * across by its id, since its index may change. Moves of the index by the viewer are reported as
 * channel switches; the index set by show is not.
 */
import { Application } from '@/core/foundation/event_bus';
import { AiDramaRefreshEvent } from '@/core/foundation/events';
import { AiDramaApiRepository } from '@/core/services/api/api_ai_drama';
import { BasePageController } from '@/core/state/base_page_controller';
import type { ValueNotifier } from '@/core/state/notifier';
import { AiDramaChannel } from '@/domain/models/ai_drama/channel';
import { TabPosition } from '@/kit/tabs/tab_position';

interface AiDramaHomeState {
  channels: readonly AiDramaChannel[];
  loading: boolean;
  errorMessage: string;
  /** Made anew when channels come, go or change their order. */
  position: TabPosition;
}

/** The channels of the AI dramas, and which of them is open. */
export class AiDramaHomeController extends BasePageController<AiDramaHomeState> {
  readonly pageName = 'ai_drama_home';
  /**
   * The index last opened by show or last reported; count compares with it.
   */
  private settled = 0;
  private stopFollowing = () => {};

  constructor(visible: ValueNotifier<boolean>) {
    super({ channels: [], loading: true, errorMessage: '', position: new TabPosition() });
    const refresh = () => {
      // What is open refreshes itself.
      if (visible.value && this.state.channels.length === 0) void this.loadChannels();
    };
    // Wrapped in a function so that the field is read at disposal. Handing over stopFollowing
    // itself would keep the empty function it holds now, not the one show puts there later.
    this.subscriptions.push(Application.eventBus.on(AiDramaRefreshEvent, refresh), () => this.stopFollowing());
  }

  readonly loadChannels = async (): Promise<void> => {
    this.set({ loading: true, errorMessage: '' });
    const { code, data, error } = await AiDramaApiRepository.getChannelList();
    if (this.disposed) return;
    if (code === 1) {
      this.set({ loading: false });
      this.show(AiDramaChannel.parseList(data), this.open?.id);
    } else this.set({ loading: false, errorMessage: `加载失败：${error || '未知原因'}` });
  };

  /** The service answers for a channel under another id: that one takes its place. */
  readonly resolveChannel = (id: number, channel: AiDramaChannel): void => {
    const { channels } = this.state;
    const open = this.open?.id;
    const place = channels.findIndex((each) => each.id === id || each.id === channel.id);
    if (place < 0) return;
    const others = channels.filter((each) => each.id !== id && each.id !== channel.id);
    // The new channel goes to the first place where either id stood, and both old entries are
    // dropped. With ids 1, 2, 3 and channel 2 answering as 3, the list becomes 1, 3.
    this.show(others.toSpliced(place, 0, channel), open === id ? channel.id : open);
  };

  override dispose(): void {
    this.state.position.dispose();
    super.dispose();
  }

  protected override onInit(): Promise<void> {
    return this.loadChannels();
  }

  private get open(): AiDramaChannel | undefined {
    const { channels, position } = this.state;
    return channels[position.index.value];
  }

  /** Opens the given channel, or the one that the service puts first. */
  private show(channels: readonly AiDramaChannel[], open: number | undefined): void {
    const before = this.state.position;
    const known = channels.findIndex(({ id }) => id === open);
    // A channel that is no longer there gives -1, then the default one is tried, then index 0.
    this.settled = Math.max(0, known < 0 ? channels.findIndex(({ isDefault }) => isDefault) : known);
    const position = new TabPosition(this.settled);
    this.stopFollowing();
    this.stopFollowing = position.index.subscribe(() => this.count(position.index.value));
    this.set({ channels, position });
    // Comes after set, so the state no longer holds the old position when it is disposed.
    before.dispose();
  }

  private count(index: number): void {
    const channel = this.state.channels[index];
    if (!channel || index === this.settled) return;
    this.settled = index;
    this.trackEvent('ai_drama_channel_switch', { channel_id: channel.id });
  }
}
