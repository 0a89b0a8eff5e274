/** What the endpoint catalogue shares: an operation builds its parameters, posts them and hands the answer back. */

import { type ApiAnswer, gathered, noAnswer } from '@/domain/api_answer';
import type { JsonObject } from '@/domain/parse';
import { PlatformFailure } from '@/platform/contract/failure';
import { host } from '@/platform/host';
import { NetHelper } from '../../network/net_helper';
import type { DeviceOptions, PostOptions } from '../../network/request_protocol';
import type { Write } from './writes';

/** A page of a list. `last_id` asks for the next one. */
export interface Page<T> {
  list: T[];
  last_id: number;
}

/** Parameters are sent in the order written; an undefined one is left out. */
async function post(path: string, params: JsonObject, options?: PostOptions): Promise<ApiAnswer> {
  const sent = Object.fromEntries(Object.entries(params).filter(([, value]) => value !== undefined));
  return gathered(await NetHelper.httpPost(sent, path, options));
}

/** Asks for something, which changes nothing. */
export const read = <Data extends object = object>(
  path: string,
  params: JsonObject = {},
  options?: DeviceOptions,
): Promise<ApiAnswer<Data>> => post(path, params, options) as Promise<ApiAnswer<Data>>;

/** Changes something: the call's line in `writes` says what, and whatever shows that is renewed. */
export const write = <Data extends object = object>(
  path: Write,
  params: JsonObject = {},
  options?: PostOptions,
): Promise<ApiAnswer<Data>> => post(path, params, options) as Promise<ApiAnswer<Data>>;

/** Removes something. That does no harm when it arrives twice, so a lost answer is asked for once more. */
export async function writeRemoval(path: Write, params: JsonObject): Promise<ApiAnswer> {
  const answer = await write(path, params);
  return answer.code === noAnswer && answer.error_type !== 'timeout' ? write(path, params) : answer;
}

/** The time now in the three forms in which paths want their "t". */
export const msNumber = (): number => Date.now();
export const msText = (): string => String(Date.now());
export const usText = (): string => `${Date.now()}000`;

/** The cursor, left out on the first page. */
export const later = (lastId: number): number | undefined => (lastId === 0 ? undefined : lastId);

/** The cursor, or on the first page the time. */
export const laterOrTime = (lastId: number): JsonObject => (lastId === 0 ? { t: msText() } : { last_id: lastId });

/** The cursor, left out below 1. */
export const positive = (lastId: number): number | undefined => (lastId > 0 ? lastId : undefined);

/** A text or a list, left out when it is empty. */
export const filled = <T extends { length: number }>(value: T | undefined): T | undefined =>
  value?.length ? value : undefined;

/** Answers a local failure when the file cannot be read, and sends nothing then. */
export async function postFile<Data extends object>(
  path: string,
  send: () => Promise<ApiAnswer<Data>>,
): Promise<ApiAnswer<Data>> {
  try {
    if (!(await host.files.stat(path))) throw new Error('文件不存在');
    return await send();
  } catch (error) {
    return { code: noAnswer, error: `上传失败: ${PlatformFailure.of(error).message}` };
  }
}

/** Sends a picture of the phone as the form's one field. */
export const postPicture = (url: string, path: string): Promise<ApiAnswer<{ path: string; md5: string }>> =>
  postFile(path, () => {
    const filename = path.slice(path.lastIndexOf('/') + 1);
    return NetHelper.httpPostFormData([{ name: 'file', filename, file: path }], url);
  });
