/*
 * Keeps the draft of a question and turns it into a ticket. Picking adds checked files to the
 * state; submit then tests the draft, uploads the files one by one, sends the ticket with their
 * paths, and sorts the outcome into done, refused or unclear. The field `sent` holds the
 * description during that time and longer if the outcome is unclear, so that leaving the page does
 * not count it as lost. Tickets themselves belong to the owner of this form, which is reached
 * through the callbacks given to the constructor.
 */
import { reasonOf } from '@/core/errors/reason_of';
import { videoDuration } from '@/core/foundation/video_duration';
import { Store } from '@/core/state/notifier';
import { TicketRepository, ticketErrorText } from '@/data/repositories/ticket_repository';
import { noAnswer } from '@/domain/api_answer';
import { countCharacters } from '@/domain/characters';
import type {
  ServiceTicket,
  TicketAttachment,
  TicketAttachmentType,
  TicketCategory,
  TicketRechargeOrder,
} from '@/domain/models/ticket';
import { PickedFiles } from '@/kit/pictures/picked_files';
import { ToastService } from '@/kit/toast/toast_service';
import type { PickedFile } from '@/platform/contract/phone';
import { phone } from '@/platform/phone';
import type { Ended } from '@/shared/once/endings';
import { doOnce, type Outcome } from '@/shared/once/once';
import { tell } from '@/shared/once/telling';
import type { ThingOf } from '@/shared/once/things';
import { longestVideo, mostPictures, movingFault, pictureFault, videoFault } from './attachment_rules';

/**
 * Tested in submit against the trimmed text, so spaces around it do not help to reach five.
 */
const shortestDescription = 5;
export const longestDescription = 500;
export const mostOpenTickets = 3;

interface FeedbackState {
  category: TicketCategory | undefined;
  description: string;
  attachments: readonly TicketAttachment[];
  orders: readonly TicketRechargeOrder[];
  submitting: boolean;
}

/**
 * Serves as first state and as reset. It names each field, so setting it leaves nothing of the old
 * draft.
 */
const empty: FeedbackState = { category: undefined, description: '', attachments: [], orders: [], submitting: false };

/**
 * Functions rather than values, so that submit sees the list as it is at the time of the call,
 * also after a refresh.
 */
interface Tickets {
  /** As far as they are loaded. */
  all: () => readonly ServiceTicket[];
  openCount: () => number;
  refresh: () => Promise<unknown>;
  onSubmitted: (ticket: ServiceTicket) => void;
  onTooMany: () => void;
}

/**
 * Either sign is enough: id 1 under another name counts, and so does id 9 named '充值问题'. No
 * category yet means no.
 */
export const isAboutTopUps = (category: TicketCategory | undefined): boolean =>
  category !== undefined && (category.id === 1 || category.name.includes('充值'));

/**
 * The path stays empty until send has uploaded the file; until then localFile says where it lies
 * on the phone.
 */
const attachmentOf = (type: TicketAttachmentType, { name, size, path }: PickedFile): TicketAttachment => ({
  type,
  name,
  size,
  path: '',
  localFile: path,
});

/** What the person writes before there is a ticket. It stays until the service has taken it. */
export class FeedbackFormController extends Store<FeedbackState> {
  /** The description that is on its way. */
  private sent = '';

  constructor(private readonly tickets: Tickets) {
    super(empty);
  }

  /** That would be lost with the page: what is on its way arrives without it. */
  get hasWords(): boolean {
    const description = this.state.description.trim();
    // Attachments went with the same submission, so they do not count either. The test for empty
    // text matters: with nothing on its way `sent` is empty too, and a draft of pictures alone
    // would pass for sent.
    if (description !== '' && description === this.sent) return false;
    return description !== '' || this.state.attachments.length > 0;
  }

  choose(category: TicketCategory): void {
    phone.haptic('selection');
    // Links survive a change between two top-up categories, but go with any other, where the row
    // to see or change them is hidden.
    this.set({ category, orders: isAboutTopUps(category) ? this.state.orders : [] });
  }

  async pickImages(): Promise<void> {
    // With 3 pictures there is room for 1. A video does not use up a place.
    const free = mostPictures - this.state.attachments.filter(({ type }) => type === 'image').length;
    if (free <= 0) return ToastService.error(`图片最多上传${mostPictures}张`);
    const files = await PickedFiles.pictures({ many: true, limit: free, quality: 82, faultOf: movingFault });
    // A set, so three files with the same fault give one message. Good files yield undefined,
    // which the loop skips, and they are still added below.
    const faults = new Set(files.map(pictureFault));
    for (const fault of faults) if (fault) ToastService.error(fault);
    const taken = files.filter((file) => !pictureFault(file)).map((file) => attachmentOf('image', file));
    // Reads the state again after the wait, so attachments removed or added meanwhile are
    // respected.
    this.set({ attachments: [...this.state.attachments, ...taken] });
  }

  async pickVideo(): Promise<void> {
    if (this.state.attachments.some(({ type }) => type === 'video')) return ToastService.error('视频最多上传1个');
    const file = await PickedFiles.video({ maxSeconds: longestVideo });
    if (!file) return;
    const fault = videoFault(file);
    if (fault) return ToastService.error(fault);
    // In milliseconds. When the length cannot be read, or reads as 0, the video counts as 30
    // seconds and passes the next test.
    const duration = (await videoDuration(file.path).catch(() => 0)) || longestVideo * 1000;
    // Cut to whole seconds: 30,900 ms gives 30 and passes, 31,000 ms gives 31 and does not.
    if (Math.trunc(duration / 1000) > longestVideo) return ToastService.error(`视频时长不能超过${longestVideo}秒`);
    this.set({ attachments: [...this.state.attachments, { ...attachmentOf('video', file), duration }] });
  }

  remove(attachment: TicketAttachment): void {
    // Compares by identity, so the caller must pass the very object from the state.
    this.set({ attachments: this.state.attachments.filter((one) => one !== attachment) });
  }

  async submit(): Promise<void> {
    const { category, attachments, orders, submitting } = this.state;
    const description = this.state.description.trim();
    if (submitting) return;
    if (!category) return ToastService.error('请选择咨询类型');
    if (countCharacters(description) < shortestDescription)
      return ToastService.error(`问题描述至少输入${shortestDescription}个字`);
    if (this.tickets.openCount() >= mostOpenTickets) return this.tickets.onTooMany();
    this.set({ submitting: true });
    this.sent = description;
    // Taken before sending, so that a ticket with an id outside this set can be recognised as new
    // afterwards.
    const known = new Set(this.tickets.all().map(({ id }) => id));
    const related = orders.length > 0 ? { order_ids: orders.map(({ id }) => id) } : undefined;
    const ticket = { kind: 'ticket', content: description, category: category.id, attachments, related } as const;
    const outcome = await PickedFiles.sending(() => send(ticket));
    this.set({ submitting: false });
    // An unclear ticket may still arrive, so its words stay marked as sent until endLater hears
    // how it ended.
    if (outcome?.state !== 'unclear') this.sent = '';
    if (outcome?.state === 'unclear') void outcome.end?.then((end) => this.endLater(description, end));
    if (!outcome) return;
    // Whoever has left the page hears of it where they are.
    if (this.disposed) return outcome.state === 'unclear' ? undefined : tell(ticket, outcome);
    if (outcome.state === 'done')
      return this.taken(description, known, TicketRepository.submittedTicket(outcome.answer));
    // Matches the service's own wording; the 3 in it does not follow mostOpenTickets. An unclear
    // outcome comes through here as well: its reason is shown and the draft stays.
    if (outcome.reason.includes('最多提交3个工单')) this.tickets.onTooMany();
    else ToastService.error(outcome.reason);
  }

  private async taken(description: string, known: ReadonlySet<number>, answered?: ServiceTicket): Promise<void> {
    let ticket = answered;
    if (!ticket) {
      await this.tickets.refresh();
      // Both tests are needed: an older ticket may have the same words, and another new one may
      // have different words.
      ticket = this.tickets.all().find((one) => !known.has(one.id) && one.description === description);
    }
    // Happens even if no ticket was found, since the service has accepted the question and a kept
    // draft would invite sending it twice.
    this.set(empty);
    if (ticket) this.tickets.onSubmitted(ticket);
    else ToastService.error('提交成功，但工单数据异常');
  }

  private endLater(description: string, { state }: Ended): void {
    this.sent = '';
    if (state !== 'done' || this.disposed) return;
    // Words changed since then are a new draft and stay.
    if (this.state.description.trim() === description) this.set(empty);
    void this.tickets.refresh();
  }
}

/** First the files, then the ticket with their places. */
async function send(ticket: ThingOf<'ticket'>): Promise<Outcome | undefined> {
  // One failed upload ends the loop before any ticket is sent. The error becomes a refused
  // outcome, so submit shows its reason like any other.
  try {
    const attachments: TicketAttachment[] = [];
    for (const one of ticket.attachments) attachments.push({ ...one, path: await upload(one) });
    // The await keeps a rejection inside this try; returned bare, it would get past the catch.
    return await doOnce({ ...ticket, attachments });
  } catch (error) {
    return { state: 'refused', code: noAnswer, reason: reasonOf(error, '提交失败') };
  }
}

/** Answers where the service keeps the file; fails with words for the person. */
async function upload({ type, name, duration, localFile = '' }: TicketAttachment): Promise<string> {
  const seconds = Math.trunc((duration ?? longestVideo * 1000) / 1000);
  const result = await (type === 'image'
    ? TicketRepository.uploadImage(localFile)
    : TicketRepository.uploadVideo(localFile, seconds, name));
  if (!result.isSuccess) throw new Error(ticketErrorText(result, type === 'image' ? '图片上传失败' : '视频上传失败'));
  if (result.data === '') throw new Error(type === 'image' ? '图片上传返回异常' : '视频上传失败');
  return result.data;
}
