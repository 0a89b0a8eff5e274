/*
 * Lets the person type a user name or draw a random one, and sends it for review. The field shows
 * the present name until something is typed or drawn. The right to change is checked on opening,
 * on drawing and on submitting; a successful submission closes the page, a refused one leaves the
 * text in place.
 */
import { Shuffle } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { useEntry } from '@/core/router/page';
import { BlocObj } from '@/core/state/bloc_obj';
import { useStore } from '@/core/state/use_store';
import { pickAny } from '@/core/utils/pick';
import { User } from '@/domain/models/user';
import { Field } from '@/kit/forms/field';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { BarAction, Scaffold } from '@/kit/widgets/scaffold';
import { ProfilePrivilegeHelper } from '@/shared/people/profile_privilege_helper';
import { useDrafts } from '../use_drafts';
import { mayChange } from './avatar_controller';
import { nicknames } from './nicknames';
import { longestName, submitUsername } from './username_controller';
import styles from './username_page.module.css';

export function UserNamePage() {
  const entry = useEntry();
  const field = useRef<HTMLInputElement>(null);
  const known = useStore(BlocObj.user, (state) => state.user);
  useDrafts(known);
  const user = known ?? User.empty;
  /** What the person typed; until then the present name stands there. */
  const [typed, setTyped] = useState<string>();
  // An emptied field is '' and not undefined, so ?? keeps it empty instead of bringing the old
  // name back.
  const name = typed ?? ProfilePrivilegeHelper.displayUsername(user);
  const isMember = ProfilePrivilegeHelper.isHighestLevelMember(user);
  // Explains the restriction once on opening. It reads the store directly, since the effect does
  // not run again for a later user.
  useEffect(() => {
    if (!ProfilePrivilegeHelper.isHighestLevelMember(BlocObj.user.currentUser)) mayChange();
  }, []);

  const submit = async () => {
    field.current?.blur();
    // Blank input ends silently, before mayChange could open its dialog.
    if (name.trim() === '' || !mayChange()) return;
    if (await submitUsername(name)) entry.close();
  };
  const random = () => {
    field.current?.blur();
    // The assertion holds because the list of nicknames is a fixed one with entries. The name is
    // just filled in and still has to be submitted.
    if (mayChange()) setTyped(pickAny(nicknames)!);
  };

  return (
    <Scaffold
      account
      title="用户名"
      actions={
        <BarAction look="red" onPress={() => void submit()}>
          提交
        </BarAction>
      }
    >
      <div className={styles.content}>
        <Field
          ref={field}
          label="用户名"
          placeholder="请输入用户名"
          value={name}
          onChange={setTyped}
          disabled={!isMember}
          onKeyDown={({ key, nativeEvent }) => {
            // While an input method is composing, Enter confirms the candidate and must not submit
            // a half-written name.
            if (key === 'Enter' && !nativeEvent.isComposing) void submit();
          }}
        />
        <div className={styles.below}>
          <p>1 到 {longestName} 个字，审核通过后对所有人显示</p>
          <Button look="tint" size="small" onClick={random}>
            <Icon of={Shuffle} size={13} />
            随机生成
          </Button>
        </div>
      </div>
    </Scaffold>
  );
}
