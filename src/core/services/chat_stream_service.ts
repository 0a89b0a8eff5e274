import { Application } from '@/core/foundation/event_bus';
import { CancelAIChatEvent, CancelIMEvent } from '@/core/foundation/events';
import { ServerConfig } from '@/core/globals/server_config';
import { SessionStore } from '@/core/globals/session_store';
import { createEncryptedHeaders } from '@/core/network/request_protocol';
import { fromBase64 } from '@/core/utils/base64';
import { newRequestId } from '@/core/utils/guid';
import { appLog, LogService } from '@/core/utils/log_service';
import { decodeObject, isObject, type JsonObject } from '@/domain/parse';
import { PlatformFailure } from '@/platform/contract/failure';
import { host } from '@/platform/host';
import { tellWrite } from './api/writes';

const longestSilence = 60_000;
const mostAttempts = 20;

interface AIChatListener {
  /** One piece of the answer, in order. */
  onFrame: (frame: JsonObject) => void;
  /** The answer is complete, or the service has ended it. */
  onDone: () => void;
  onError: (reason: string) => void;
  /** The person has no access; gets what the service says about it. */
  onAccessDenied: (body: JsonObject) => void;
}

interface TicketChatListener {
  /** The JSON text of one message. */
  onMessage: (text: string) => void;
  /** A connection stands, the first or a new one: what was said before it does not come through it. */
  onConnected: () => void;
}

/** Cuts a reply that arrives in any pieces into its frames: Base64 texts that each end with "|". */
class FrameReader {
  private rest = '';

  read(chunk: Uint8Array): string[] {
    const frames = (this.rest + new TextDecoder().decode(chunk)).split('|');
    this.rest = frames.pop()!;
    return frames.filter((frame) => frame.trim() !== '');
  }
}

const textOf = (frame: string): string => new TextDecoder('utf-8', { fatal: true }).decode(fromBase64(frame));

/** Replies that arrive bit by bit. What happens is told to the listener; neither call ever fails. */
export const ChatStreamService = {
  /** Sends one message to an AI companion. Exactly one of the listener's last three functions is called, once. */
  async joinAIChat(
    { roleId, sessionId, message }: { roleId: number; sessionId: string; message: string },
    { onFrame, onDone, onError, onAccessDenied }: AIChatListener,
  ): Promise<void> {
    const cancel = new AbortController();
    const frames = new FrameReader();
    let status = 0;
    const words = new TextDecoder();
    let refusal = '';
    let isComplete = false;
    const unsubscribe = Application.eventBus.on(CancelAIChatEvent, () => {
      appLog('[AIChat] 取消请求');
      cancel.abort('已取消');
    });
    appLog(`[AIChat] 发送消息: roleId=${roleId}, sessionId=${sessionId}`);

    const take = (frame: string) => {
      if (isComplete || cancel.signal.aborted) return;
      try {
        const content: unknown = JSON.parse(textOf(frame));
        if (!isObject(content)) throw new SyntaxError('The frame holds no object');
        // Whatever happens to the connection after the last word no longer concerns the answer.
        isComplete = content.type === 'done' || content.type === 'error';
        onFrame(content);
      } catch (error) {
        LogService.instance.info(`[AIChat] 解析错误: ${error}`);
      }
    };
    try {
      await host.http.request(
        {
          method: 'POST',
          url: `${ServerConfig.baseUrl}/ai/chat`,
          headers: { guid: SessionStore.localData.user_guid, 'Content-Type': 'application/json' },
          body: JSON.stringify({ role_id: roleId, session_id: sessionId, message }),
          timeouts: { head: longestSilence, receive: longestSilence },
          answer: 'stream',
        },
        {
          signal: cancel.signal,
          onHead: (answered) => {
            status = answered;
          },
          onChunk: (chunk) => {
            if (status < 200 || status > 299) refusal += words.decode(chunk, { stream: true });
            else for (const frame of frames.read(chunk)) take(frame);
            if (isComplete) cancel.abort('complete');
          },
        },
      );
      if (status >= 200 && status <= 299) return onDone();
      appLog(`[AIChat] 连接错误: ${status}`);
      const body = status === 402 ? decodeObject(refusal) : null;
      if (body) onAccessDenied(body);
      else onError('请求失败');
    } catch (error) {
      if (isComplete) return onDone();
      const { kind, message } = PlatformFailure.of(error);
      appLog(`[AIChat] 连接错误: ${message}`);
      onError(kind === 'receive_timeout' ? '响应超时' : message || '请求失败');
    } finally {
      unsubscribe();
      tellWrite('/ai/chat');
    }
  },

  /** Follows the messages of one ticket, through lost connections too, until `CancelIMEvent`. */
  async joinTicketChat(ticketId: number, listener: TicketChatListener): Promise<void> {
    const stop = new AbortController();
    const { signal } = stop;
    const unsubscribe = Application.eventBus.on(CancelIMEvent, () => {
      appLog('退出工单客服会话');
      stop.abort('退出工单客服会话');
    });
    let attempts = 0;
    while (!signal.aborted) {
      await followTicket(ticketId, signal, {
        ...listener,
        onData: () => {
          attempts = 0;
        },
      });
      if (signal.aborted) break;
      if (++attempts >= mostAttempts) {
        appLog(`工单客服会话已达最大重连次数(${mostAttempts})，停止重连`);
        break;
      }
      const seconds = Math.min(2 ** attempts, 15);
      LogService.instance.info(`${seconds}秒后重新连接工单会话...(第${attempts}次重连)`);
      await pause(seconds * 1000, signal);
    }
    unsubscribe();
  },
};

/** One connection, until it ends in any way. */
async function followTicket(
  ticketId: number,
  signal: AbortSignal,
  { onMessage, onConnected, onData }: TicketChatListener & { onData: () => void },
): Promise<void> {
  const log = LogService.instance;
  const frames = new FrameReader();
  let isOpen = false;
  log.info(`连接工单客服会话...${ServerConfig.baseUrl}/im/ticket_chat_join`);
  try {
    const reply = await host.http.request(
      {
        method: 'POST',
        url: `${ServerConfig.baseUrl}/im/ticket_chat_join`,
        headers: {
          ...(await createEncryptedHeaders(newRequestId())),
          AppVersion: ServerConfig.appVersion,
          'Content-Type': 'application/json',
        },
        body: JSON.stringify({ ticket_id: ticketId }),
        timeouts: { head: 15_000, receive: longestSilence },
        answer: 'stream',
      },
      {
        signal,
        onHead: (status) => {
          isOpen = status >= 200 && status <= 299;
          if (isOpen && !signal.aborted) onConnected();
        },
        onChunk: (chunk) => {
          if (!isOpen || signal.aborted) return;
          onData();
          for (const frame of frames.read(chunk)) {
            try {
              const text = textOf(frame);
              if (text.trim() !== '{}') onMessage(text);
            } catch (error) {
              log.info(`工单客服消息解码错误: ${error}`);
            }
          }
        },
      },
    );
    log.info(isOpen ? '工单客服会话 stream 结束' : `工单客服会话连接错误：${reply.status}`);
  } catch (error) {
    log.info(`工单客服会话连接错误：${PlatformFailure.of(error).message}`);
  }
}

const pause = (milliseconds: number, signal: AbortSignal): Promise<void> =>
  new Promise((resolve) => {
    const end = () => {
      clearTimeout(timer);
      signal.removeEventListener('abort', end);
      resolve();
    };
    const timer = setTimeout(end, milliseconds);
    signal.addEventListener('abort', end);
  });
