/*
 * Gathers the requests for AI roles, their chats and paid access as thin wrappers that add a path
 * and parameter names to the shared request helpers. Lookups go through read, changes through
 * write, and pictures through postPicture. Nothing is kept between calls, and the answer goes back
 * to the caller as the helper gives it.
 */
import type { JsonObject } from '@/domain/parse';
import type { MissionName } from '@/platform/contract/missions';
import { filled, postPicture, read, write, writeRemoval } from './api_request';

/**
 * The rows stay unknown here, so whoever reads them has to check their shape.
 */
type Rows = { list: unknown[] };
type Pages = Rows & { has_more: boolean };

/** Lists of roles, sessions and messages come under `data.list` or as `data` itself. */
export const AIAPI = {
  roleList: () => read<Rows>('/ai/role_list'),
  // Without last_id the key is not sent at all, while 0 is sent as 0. Empty filters are left out
  // too.
  plazaList: (last_id?: number, personalityTag?: string, relationship?: string) =>
    read<Pages>('/ai/role_plaza_list', {
      last_id,
      personality_tag: filled(personalityTag),
      relationship: filled(relationship),
    }),
  plazaDetail: (role_id: number) => read<{ role: object }>('/ai/role_plaza_detail', { role_id }),
  /** Turns the mark on or off. */
  roleCollect: (role_id: number) =>
    write<{ is_collected: boolean; collect_count: number }>('/ai/role_collect', { role_id }),
  collectList: (last_id?: number) => read<Pages>('/ai/role_collect_list', { last_id }),
  roleSave: (fields: JsonObject, mission?: MissionName) => write('/ai/role_save', fields, { mission }),
  roleDelete: (role_id: number) => write('/ai/role_delete', { role_id }),
  optionList: () => read<Rows>('/ai/option_list'),
  sessionList: (role_id?: number) => read<Rows>('/ai/session_list', { role_id }),
  // Goes through writeRemoval, unlike the deletion of a role, which is a plain write.
  sessionDelete: (role_id: number, session_id: string) => writeRemoval('/ai/session_delete', { role_id, session_id }),
  // Pages by number, whereas the plaza and the collection continue from last_id.
  chatHistory: (role_id: number, session_id: string, page: number) =>
    read<Rows>('/ai/chat_history', { role_id, session_id, page }),
  accessInfo: () => read<{ access: object; plans: unknown[] }>('/ai/access_info'),
  startTrial: (mission?: MissionName) => write<{ access: object }>('/ai/start_trial', {}, { mission }),
  monthCardPlanList: () => read<Rows>('/ai/month_card_plan_list'),
  openMonthCard: (plan_id: number, mission?: MissionName) =>
    write<{ access: object }>('/ai/open_month_card', { plan_id }, { mission }),
  uploadImage: (path: string) => postPicture('/ai/upload', path),
};
