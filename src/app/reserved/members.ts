import { AESByteUtils } from '@/core/foundation/aes_byte_utils';
import { NetHelper } from '@/core/network/net_helper';
import { createDevicePayload } from '@/core/network/request_protocol';
import { OtherAPI } from '@/core/services/api/api_other';
import { FormatUtils } from '@/core/utils/format_utils';
import { TicketRepository } from '@/data/repositories/ticket_repository';
import { DomainResult } from '@/domain/domain_result';
import { parseTicketInt } from '@/domain/models/ticket';
import { anyText } from '@/domain/parse';
import { runWithLoading } from '@/kit/dialogs/loading_dialog';
import { emojiList } from '@/kit/emoji/emoji_list';
import { type CipherBlock, checkBlock } from '@/platform/contract/ciphers';
import { DialogUtils } from '@/shared/update/dialog_utils';

/** What objects that are used elsewhere must have besides, by name. Whoever comes to need one moves it there. */
export const Formats = Object.assign(FormatUtils, {
  /** "01:05", and from one hour on with milliseconds: "1:02:03:456" */
  formatDurationMs(milliseconds: number): string {
    const text = FormatUtils.formatDuration(milliseconds / 1000);
    if (!(milliseconds >= 3_600_000)) return text;
    return `${text}:${String(Math.trunc(milliseconds % 1000)).padStart(3, '0')}`;
  },
  /** Lets a text wrap between any two characters. */
  insertCharacterBreak: (text: string): string => Array.from(text, (character) => `${character}\u200B`).join(''),
});

export const Ciphers = Object.assign(AESByteUtils, {
  /** One result for each block, in their order; null where a block does not fit its key. */
  async decryptBatch(blocks: CipherBlock[]): Promise<(Uint8Array | null)[]> {
    for (const block of blocks) checkBlock(block);
    return Promise.all(blocks.map((block) => AESByteUtils.decryptDataBytes(block).catch(() => null)));
  },
});

Object.assign(NetHelper, { createDevicePayloadForHeader: () => createDevicePayload() });

Object.assign(TicketRepository, {
  async fetchUnreadCount(): Promise<DomainResult<number>> {
    const { code, error, data } = await OtherAPI.ticketUnreadCount();
    return code === 1 ? DomainResult.success(parseTicketInt(data?.unread_count)) : DomainResult.failure(anyText(error));
  },
});

Object.assign(DialogUtils, {
  /** Blocks until the work calls `close`; the back gesture does not. */
  showLoading(load: (close: () => void) => void, text: string): void {
    void runWithLoading(text, () => new Promise<void>((close) => load(close)));
  },
});

/** The emoji table: codes from "[1]" on, and the pictures that stand for them. */
export const EmojiUitl = {
  instance: new Map(emojiList.map(({ code, file }) => [code, file])) as ReadonlyMap<string, string>,
};
