/*
 * Draws the form for making or changing a companion on top of a RoleEditorController that the page
 * owns. The page itself follows loading, failure and saving, and shows a spinner, an error with a
 * retry, or the form. Each part of the form subscribes to its own piece of the state and hands
 * input back to the controller, so typing in one part need not redraw the rest. Once saved, the
 * entry closes with true, and leaving earlier asks first if something has changed.
 */
import { Camera, Check } from 'lucide-react';
import { useEffect } from 'react';
import { type RouteProps, useEntry } from '@/core/router/page';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import { countCharacters } from '@/domain/characters';
import type { AIOption } from '@/domain/models/companion';
import { useAskBeforeLeaving } from '@/kit/forms/ask_before_leaving';
import { Field } from '@/kit/forms/field';
import { TextArea } from '@/kit/forms/text_area';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Words } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { ErrorView, LoadingView } from '@/kit/widgets/status_view';
import { cropPicture } from '@/shared/people/crop_page';
import { CompanionGround } from '../companion_ground';
import { NoFace } from '../role_avatar';
import { type DetailKey, RoleEditorController, sectionLabels } from './role_editor_controller';
import styles from './role_editor_page.module.css';
import { sections, visibleOptions, visibleTags } from './role_options';

/**
 * Both the limit of the field and the figure in its counter, so the two cannot disagree.
 */
const longestName = 20;

/**
 * One row for each DetailKey, in the order shown. A fourth value gives the rows of a multi-line
 * field; without it the detail gets a single line.
 */
const details: readonly [key: DetailKey, label: string, hint: string, lines?: number][] = [
  ['personality', '性格特点', '例如：外表甜美温柔，内心活泼大胆'],
  ['appearance', '外貌描述', '例如：长发，大眼睛，168cm'],
  ['occupation', '职业', '例如：三甲医院护士'],
  ['preference', '特殊偏好', '例如：喜欢看言情小说'],
  ['story_background', '故事背景', '例如：大学时认识，毕业后开始交往', 3],
  ['introduction', '个人简介', '一句话介绍她'],
];

/** Makes a companion, or changes the given one; closes with true once it is saved. */
export function AIRoleCreatePage({ args: role }: RouteProps<'/ai/role_create'>) {
  const entry = useEntry();
  const editor = useOwned(() => new RoleEditorController(role, () => entry.close(true)));
  // Three narrow subscriptions in place of the whole state: otherwise every letter typed would
  // draw the page again.
  const loading = useStore(editor, (state) => state.loading);
  const failure = useStore(editor, (state) => state.failure);
  const saving = useStore(editor, (state) => state.saving);
  // Passed as a function and not as its result, so the answer can be worked out at the time of
  // leaving, without a render for each change.
  useAskBeforeLeaving(editor.hasWords);
  useEffect(() => {
    void editor.load();
  }, [editor]);
  // The save button waits until the options are there. Saving without them would send a role
  // stripped of its choices, so neither the spinner nor the error view has a button below it.
  return (
    <CompanionGround>
      <Scaffold
        title={role ? '编辑角色' : '创建我的女友'}
        footer={
          !loading &&
          failure === '' && (
            <Button wide busy={saving} onClick={() => void editor.save()}>
              <span hidden={saving}>{role ? '保存修改' : '创建女友'}</span>
            </Button>
          )
        }
      >
        {loading ? (
          <LoadingView />
        ) : failure !== '' ? (
          <ErrorView text={failure} retry={() => void editor.load()} />
        ) : (
          <div className={styles.form}>
            <Avatar editor={editor} />
            <Nickname editor={editor} />
            <Choices editor={editor} />
            <h2 className={styles.heading}>详细描述（选填，让角色更丰满）</h2>
            <Details editor={editor} />
            <QuickTags editor={editor} />
          </div>
        )}
      </Scaffold>
    </CompanionGround>
  );
}

function Avatar({ editor }: { editor: RoleEditorController }) {
  // A newly cropped file goes before the path the service knows. After the upload avatarFile is
  // undefined and the path takes over; when that is an empty string too, the camera is drawn.
  const picture = useStore(editor, ({ avatarFile, avatarPath }) => avatarFile ?? avatarPath);
  return (
    <button type="button" className={styles.avatar} onClick={() => void editor.pickAvatar(cropPicture)}>
      {picture ? (
        <span className={styles.ring}>
          <KxCachedImage path={picture} width={92} height={92} radius={46} errorView={<NoFace size={48} />} />
        </span>
      ) : (
        <span className={styles.none}>
          <Icon of={Camera} size={26} />
          上传
        </span>
      )}
      <small>点击上传头像</small>
    </button>
  );
}

/**
 * The name is kept as typed, spaces included; it is trimmed when it is checked and sent.
 */
function Nickname({ editor }: { editor: RoleEditorController }) {
  const nickname = useStore(editor, (state) => state.nickname);
  return (
    <Field
      value={nickname}
      label="昵称"
      placeholder="给她一个名字"
      longest={longestName}
      onChange={(nickname) => editor.set({ nickname })}
      after={
        <span className={styles.count}>
          {countCharacters(nickname)}/{longestName}
        </span>
      }
    />
  );
}

function Choices({ editor }: { editor: RoleEditorController }) {
  // Options and choices are read together because a choice in one section can change another: the
  // gender decides which relationships, personalities and roles are offered.
  const { options, chosen } = useStore(editor, ({ options, chosen }) => ({ options, chosen }));
  return sections.map((section) => {
    const offered = visibleOptions(options, section, chosen);
    // An empty section vanishes with its heading, and the controller's check before saving does
    // not ask for it either.
    if (offered.length === 0) return null;
    return (
      <section key={section} aria-label={sectionLabels[section]}>
        <h2 className={styles.heading}>{sectionLabels[section]}</h2>
        <div className={styles.chips}>
          {offered.map((option) => (
            <Chip
              key={option.id}
              option={option}
              isOn={option.id === chosen[section]?.id}
              isSingle
              onPress={() => editor.choose(section, option)}
            />
          ))}
        </div>
      </section>
    );
  });
}

function Details({ editor }: { editor: RoleEditorController }) {
  const written = useStore(editor, (state) => state.details);
  // The visible label is hidden from screen readers, since the field below carries the same text
  // as its own label.
  return details.map(([key, label, hint, lines]) => (
    <div key={key} className={styles.detail}>
      <span aria-hidden>{label}</span>
      {lines ? (
        <TextArea
          label={label}
          rows={lines}
          value={written[key]}
          placeholder={hint}
          onChange={(text) => editor.write(key, text)}
        />
      ) : (
        <Field label={label} value={written[key]} placeholder={hint} onChange={(text) => editor.write(key, text)} />
      )}
    </div>
  ));
}

function QuickTags({ editor }: { editor: RoleEditorController }) {
  // The gender is needed beside the tags, because a tag meant for another gender is not shown.
  const { options, gender, tagIds } = useStore(editor, ({ options, chosen, tagIds }) => ({
    options,
    gender: chosen.gender,
    tagIds,
  }));
  // Without tags from the service the heading would stand over nothing.
  if (!options.get('personality_tag')?.length) return null;
  return (
    <section>
      <h2 className={styles.heading}>快速性格标签</h2>
      <div className={styles.chips}>
        {visibleTags(options, gender).map((option) => (
          <Chip key={option.id} option={option} isOn={tagIds.has(option.id)} onPress={() => editor.toggleTag(option)} />
        ))}
      </div>
    </section>
  );
}

/**
 * Chips serve two kinds of choice: in Choices one option replaces another, while in QuickTags each
 * is switched on and off by itself.
 */
interface ChipProps {
  option: AIOption;
  isOn: boolean;
  /** One of several, with its icon and a check mark. */
  isSingle?: boolean;
  onPress: () => void;
}

/**
 * Takes its pressed state from outside and keeps none, so what is drawn follows the controller.
 * Tags get neither icon nor check mark, even when their option has an icon.
 */
const Chip = ({ option: { icon, name }, isOn, isSingle, onPress }: ChipProps) => (
  <button type="button" aria-pressed={isOn} className={styles.chip} onClick={onPress}>
    {isSingle && icon && <span aria-hidden>{icon}</span>}
    <Words>{name}</Words>
    {isSingle && isOn && <Icon of={Check} size={12} />}
  </button>
);
