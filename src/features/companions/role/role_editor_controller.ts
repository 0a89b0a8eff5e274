/*
 * Holds the form in which a companion is made or changed, from loading the options to the saved
 * role. load fetches the options and, for an existing role, has matchRole turn its words and ids
 * back into choices; what stands then is the mark against which hasWords compares. save checks the
 * form, sends it and calls onSaved on success. Sending uploads a new picture first, because the
 * role carries the path with which the service answered.
 */
import { AIAPI } from '@/core/services/api/api_ai';
import { Store } from '@/core/state/notifier';
import { appLog } from '@/core/utils/log_service';
import { CompanionRepository } from '@/data/repositories/companion_repository';
import { grownUpsOnly, isGrownUp } from '@/domain/grown_up';
import type { AIOption, AIRole } from '@/domain/models/companion';
import { anyText, type JsonObject } from '@/domain/parse';
import { PickedFiles } from '@/kit/pictures/picked_files';
import { ToastService } from '@/kit/toast/toast_service';
import { host } from '@/platform/host';
import { goesOn } from '@/shared/once/endings';
import { doOnce } from '@/shared/once/once';
import { AvatarImageException, AvatarImageProcessor, type PictureArea } from '@/shared/people/avatar_image_processor';
import { matchRole, type Section, sections, visibleOptions, visibleTags } from './role_options';

/**
 * These names are at once the keys of the form's details, the fields read from a role and the
 * fields sent to the service, so a key added here takes part in loading, comparing and saving.
 */
const detailKeys = [
  'personality',
  'appearance',
  'occupation',
  'preference',
  'story_background',
  'introduction',
] as const;
export type DetailKey = (typeof detailKeys)[number];

interface EditorState {
  loading: boolean;
  /** Why there is nothing to choose from. */
  failure: string;
  saving: boolean;
  options: ReadonlyMap<string, readonly AIOption[]>;
  /**
   * A section without a choice is missing or undefined here, so readers have to allow for both.
   */
  chosen: Readonly<Partial<Record<Section, AIOption>>>;
  tagIds: ReadonlySet<number>;
  /** Cut, and not sent yet. */
  avatarFile: string | undefined;
  /** Where the service keeps the picture. */
  avatarPath: string;
  nickname: string;
  details: Readonly<Record<DetailKey, string>>;
}

const networkTrouble = '网络异常，请重试';

const detailsOf = (role: AIRole | undefined) =>
  Object.fromEntries(detailKeys.map((key) => [key, role?.[key] ?? ''])) as Record<DetailKey, string>;

/** All that a person can change, to be compared: what was chosen and given up again is no change. */
const contentOf = ({ chosen, tagIds, avatarFile, avatarPath, nickname, details }: EditorState): string =>
  JSON.stringify([
    sections.map((section) => chosen[section]?.id),
    [...tagIds].sort(),
    [avatarFile, avatarPath, nickname],
    detailKeys.map((key) => details[key]),
  ]);

/** A companion that somebody makes or changes. */
export class RoleEditorController extends Store<EditorState> {
  /**
   * Set once super() has filled the state, so an untouched form has no changes even before load
   * has finished or when it fails.
   */
  private saved = contentOf(this.state);

  constructor(
    readonly editing: AIRole | undefined,
    private readonly onSaved: () => void,
  ) {
    super({
      loading: true,
      failure: '',
      saving: false,
      options: new Map(),
      chosen: {},
      tagIds: new Set(),
      avatarFile: undefined,
      avatarPath: editing?.avatar ?? '',
      nickname: editing?.nickname ?? '',
      details: detailsOf(editing),
    });
  }

  /** True once something stands here that is not saved. */
  readonly hasWords = (): boolean => contentOf(this.state) !== this.saved;

  async load(): Promise<void> {
    // Also serves as the retry after a failure, which is why the old failure is cleared along with
    // setting loading.
    this.set({ loading: true, failure: '' });
    const { data: options, error } = await CompanionRepository.options();
    // Saved without them, a role would lose what was chosen for it.
    if (!options) {
      appLog(`[AI] 加载选项异常: ${error}`);
      return this.set({ loading: false, failure: error || networkTrouble });
    }
    this.set({ loading: false, options });
    if (this.editing) {
      const { personality, ...matched } = matchRole(this.editing, options);
      // The personality comes back empty when a chosen option already says the same, so the word
      // is not shown a second time as written text. The other details stay as the constructor took
      // them from the role.
      this.set({ ...matched, details: { ...this.state.details, personality } });
    }
    // Taken after matching: the choices found for an existing role are part of what is saved, and
    // would otherwise count as changes when leaving.
    this.saved = contentOf(this.state);
  }

  choose(section: Section, option: AIOption): void {
    // A copy, because the loop below deletes from it and the current state must stay as it is.
    const chosen = { ...this.state.chosen, [section]: option };
    if (section !== 'gender') {
      this.set({ chosen });
      return;
    }
    // What is not offered to this gender is no longer chosen.
    for (const other of sections) {
      const filter = chosen[other]?.gender_filter;
      // With "女" newly chosen, a relationship whose gender_filter is "男" is dropped, while one
      // without a filter stays. Gender and age are passed over because visibleOptions offers them
      // without regard to gender.
      if (other !== 'gender' && other !== 'age' && filter && filter !== option.name) delete chosen[other];
    }
    const offered = new Set(visibleTags(this.state.options, option).map(({ id }) => id));
    this.set({ chosen, tagIds: new Set([...this.state.tagIds].filter((id) => offered.has(id))) });
  }

  toggleTag({ id }: AIOption): void {
    const tagIds = new Set(this.state.tagIds);
    // delete answers false when the id was not there, and then it is added; one call both tests
    // and removes.
    if (!tagIds.delete(id)) tagIds.add(id);
    this.set({ tagIds });
  }

  write(key: DetailKey, text: string): void {
    this.set({ details: { ...this.state.details, [key]: text } });
  }

  async pickAvatar(crop: (path: string) => Promise<PictureArea | undefined>): Promise<void> {
    const [picked] = await PickedFiles.pictures();
    if (!picked) return;
    try {
      // Checked before the crop page opens, so nobody crops a picture that is then refused.
      await AvatarImageProcessor.validatePixels(picked.path);
      const area = await crop(picked.path);
      // Leaving the crop page without an area keeps the picture there was.
      if (!area) return;
      const jpeg = await AvatarImageProcessor.prepareCropped(picked.path, area);
      const file = `${picked.path}.cropped.jpg`;
      await host.files.write(file, jpeg);
      this.set({ avatarFile: file });
    } catch (error) {
      ToastService.error(error instanceof AvatarImageException ? error.message : '图片处理失败，请换一张');
    }
  }

  async save(): Promise<void> {
    // A second press while the first is under way would send the role twice.
    if (this.state.saving) return;
    const missing = this.whatIsMissing();
    if (missing) return ToastService.error(missing);
    this.set({ saving: true });
    // Anything thrown while sending becomes a text like any other failure, so saving is reset
    // below in either case.
    const failure = await this.send().catch((error: unknown) => {
      appLog(`[AI] 角色保存失败: ${error}`);
      return networkTrouble;
    });
    if (this.disposed) return;
    this.set({ saving: false });
    if (failure) ToastService.error(failure);
    else this.onSaved();
  }

  /**
   * Answers the first thing that is lacking, in the order name, choices, picture, age check;
   * undefined means that the form may be sent.
   */
  private whatIsMissing(): string | undefined {
    const { nickname, chosen, options, avatarFile, avatarPath, details } = this.state;
    if (nickname.trim() === '') return '请输入昵称';
    // A role that is described in words was saved without these two choices; nobody has to make them again.
    const isDescribed = this.editing && Object.values(details).some((text) => text.trim() !== '');
    const asked = isDescribed ? sections.filter((one) => one !== 'personality' && one !== 'role') : sections;
    // A section that offers nothing is not asked for, since the form does not show it and nobody
    // could fill it in.
    for (const section of asked)
      if (!chosen[section] && visibleOptions(options, section, chosen).length > 0)
        return `请选择${sectionLabels[section]}`;
    if (!avatarFile && avatarPath === '') return '请上传头像';
    const words = [nickname, ...Object.values(details)];
    return isGrownUp(chosen.age?.name ?? '', words) ? undefined : grownUpsOnly;
  }

  /** Answers why it failed; the whole form then stays as it is. */
  private async send(): Promise<string | undefined> {
    const { avatarFile } = this.state;
    if (avatarFile) {
      const { code, data } = await AIAPI.uploadImage(avatarFile);
      if (code !== 1 || typeof data?.path !== 'string' || data.path === '') return `头像上传失败，${networkTrouble}`;
      // Kept in the state at once: if saving the role fails after this, the next try finds no
      // avatarFile and does not upload again.
      this.set({ avatarPath: data.path, avatarFile: undefined });
    }
    // Read after the upload, as fields() takes avatarPath from the state.
    const fields = this.fields();
    // The same change does no harm when it is made twice.
    if (this.editing) {
      const { code, msg, error } = await AIAPI.roleSave(fields);
      return code === 1 ? undefined : anyText(msg) || error || '保存失败';
    }
    // Making a role is not harmless when repeated, so it goes through doOnce and not straight to
    // the service.
    const sent = await doOnce({ kind: 'companion', role: fields });
    if (sent?.state === 'done') return undefined;
    // The outcome is still open, so a text is answered for now; should the end turn out to be done
    // while the form is still there, onSaved runs then.
    if (sent?.state === 'unclear')
      void sent.end?.then(({ state }) => state === 'done' && !this.disposed && this.onSaved());
    return sent?.reason ?? goesOn;
  }

  /** With a description in words those are sent; without one, what was chosen. */
  private fields(): JsonObject & { nickname: string; avatar: string } {
    const { avatarPath, nickname, chosen, details, options, tagIds } = this.state;
    const always = {
      avatar: avatarPath,
      nickname: nickname.trim(),
      gender: chosen.gender?.name ?? '',
      ...(this.editing && { role_id: this.editing.id }),
    };
    // Details are trimmed and blank ones dropped; whether any remain decides which of the two
    // shapes below is sent.
    const written = Object.entries(details)
      .map(([key, text]) => [key, text.trim()] as const)
      .filter(([, text]) => text !== '');
    if (written.length === 0) {
      // Ids in the order of sections, with unchosen ones left out: gender 1, age 3 and
      // relationship 5 become "1|3|5".
      const ids = sections.flatMap((section) => chosen[section]?.id ?? []);
      return { ...always, option_ids: ids.join('|') };
    }
    const tags = (options.get('personality_tag') ?? []).filter(({ id }) => tagIds.has(id));
    // Order matters in this object: the written details come after the chosen personality, so a
    // personality in words replaces the chosen one under the same key.
    return {
      ...always,
      age: chosen.age?.name ?? '',
      relationship: chosen.relationship?.name ?? '',
      ...(chosen.personality && { personality: chosen.personality.name }),
      ...Object.fromEntries(written),
      ...(tags.length > 0 && { personality_tags: tags.map(({ name }) => name).join(',') }),
    };
  }
}

export const sectionLabels: Readonly<Record<Section, string>> = {
  gender: '性别',
  age: '年龄',
  personality: '性格',
  relationship: '关系',
  role: '角色',
};
