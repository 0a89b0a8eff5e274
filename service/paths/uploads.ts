/*
 * Receives pictures and videos as raw request bodies and hands them to the world's file store. A
 * large video takes three steps: a create call, its parts, and a complete call that joins them.
 * Whole and joined videos both end in the account's `uploads` under their md5, which is also what
 * the client gets back.
 */
import type { IncomingMessage } from 'node:http';
import type { Call, Handlers } from '../call';
import { Code } from '../codes';
import { Refusal } from '../refusal';
import { header, readBody } from '../wire/body';
import type { Account } from '../world/people/account';

export type Upload = (call: Call, request: IncomingMessage) => Promise<object>;

/**
 * Shifting by 20 turns mebibytes into bytes: 20 << 20 is 20971520.
 */
const PICTURE_LIMIT = 20 << 20;
const PART_LIMIT = 8 << 20;
const TICKET_VIDEO_LIMIT = 50 << 20;

/** One picture in a form, as the part "file". */
async function picture({ world }: Call, request: IncomingMessage) {
  const body = await readBody(request, PICTURE_LIMIT);
  const headers = { 'content-type': header(request, 'content-type') };
  // `Response` serves as the form parser here. It needs the request's content type, which names
  // the boundary between the parts; a form that cannot be parsed becomes undefined and is refused
  // below.
  const form = await new Response(new Uint8Array(body), { headers }).formData().catch(() => undefined);
  const file = form?.get('file');
  // A plain text field of that name would be a string, hence the check for a Blob.
  if (!(file instanceof Blob)) throw new Refusal(Code.wrongParameter, '没有收到图片');
  return world.files.keepPicture(new Uint8Array(await file.arrayBuffer()));
}

async function part({ account, world }: Call, request: IncomingMessage) {
  const bytes = await readBody(request, PART_LIMIT);
  const index = Number(header(request, 'chunk-index'));
  await world.files.keepPart(partsKey(account, header(request, 'file-md5')), index, bytes);
  return {};
}

async function video({ account, world }: Call, request: IncomingMessage) {
  const { md5, file } = await world.files.keepVideo(request);
  account.uploads.set(md5, file);
  return { md5 };
}

/**
 * Ticket videos have their own limit and answer with a path; they are not entered in the account's
 * uploads.
 */
async function ticketVideo({ world }: Call, request: IncomingMessage) {
  const { path } = await world.files.keepVideo(request, TICKET_VIDEO_LIMIT);
  return { path };
}

/**
 * The account id is part of the key, so two accounts sending the same file keep their parts apart.
 * Creating, storing and completing must all use this key to meet.
 */
const partsKey = (account: Account, md5: string) => `${account.id} ${md5}`;

/** The two calls around the parts of a large video. */
export const uploadTasks: Handlers = {
  '/video/upload_create': ({ account, params, world }) => {
    const md5 = params.text('md5');
    if (md5 === '') throw new Refusal(Code.wrongParameter, '文件信息缺失');
    world.files.startParts(partsKey(account, md5), params.int('size'), params.int('chunk_size'));
    return { upload_id: md5 };
  },
  '/video/upload_complete': ({ account, params, world }) => {
    const md5 = params.text('md5');
    account.uploads.set(md5, world.files.finishParts(partsKey(account, md5)));
    return { md5 };
  },
};

/** Paths whose body is the file itself; their answers are encrypted like all others. */
export const uploads: Record<string, Upload> = {
  '/community/upload': picture,
  '/ai/upload': picture,
  '/im/ticket_upload': picture,
  '/im/ticket_video_upload': ticketVideo,
  '/video/upload': video,
  '/video/upload_part': part,
};
