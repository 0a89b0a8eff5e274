import type { ApiAnswer } from '@/domain/api_answer';
import { LocalData } from '@/domain/models/local_data';
import type { JsonObject } from '@/domain/parse';
import type { HttpPart } from '@/platform/contract/http';

interface RequestLayer {
  httpPost(params: JsonObject, path: string, options?: { qrLoginSignature?: string }): Promise<ApiAnswer>;
  httpPostFormData(form: HttpPart[], path: string): Promise<ApiAnswer>;
  httpPostRawBytes(bytes: Uint8Array, contentType: string, headers: Record<string, string>): Promise<ApiAnswer>;
}

const missing = async (): Promise<ApiAnswer> => ({ code: -66, error: '' });
export const NetHelper: RequestLayer = {
  httpPost: missing,
  httpPostFormData: missing,
  httpPostRawBytes: missing,
};
export const SessionStore = { localData: LocalData.empty };
export const ServerConfig = { baseUrl: '', appVersion: '', deviceLabel: '' };
