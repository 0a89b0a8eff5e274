/*
 * Offers the ways to a new avatar in a bottom sheet, with a second sheet for the built-in
 * pictures. A photo goes from the picker through cropping to sendPicture, while a built-in one
 * goes straight to uploadAvatar by its number. Each sheet closes itself before the next step
 * begins.
 */
import { Camera, Images, LayoutGrid } from 'lucide-react';
import { builtInAvatars } from '@/core/foundation/built_in_avatars';
import type { Entry } from '@/core/router/navigator';
import { Sheet, showSheet } from '@/kit/dialogs/sheet';
import { Button } from '@/kit/widgets/button';
import { Row } from '@/kit/widgets/rows';
import { cropPicture } from '@/shared/people/crop_page';
import { ProfilePrivilegeHelper } from '@/shared/people/profile_privilege_helper';
import { mayChange, pickAvatar, sendPicture, uploadAvatar } from './avatar_controller';
import styles from './avatar_sheets.module.css';

/**
 * Numbers from 0 to builtInAvatars - 1; the spoken label adds 1, so index 0 is read out as 1.
 */
const builtIn = Array.from({ length: builtInAvatars }, (_, index) => index);

const Cancel = ({ entry }: { entry: Entry }) => (
  <footer>
    <Button look="plain" wide onClick={() => entry.close()}>
      取消
    </Button>
  </footer>
);

/** Where the new avatar comes from; whoever picks nothing is still asked. */
export const showAvatarSheet = (): void => {
  showSheet('avatar', (entry) => {
    const pick = async (source: 'gallery' | 'camera') => {
      const path = await pickAvatar(source);
      // The sheet stays open while the picker is up. If nothing was picked it remains for another
      // choice, and if it was closed meanwhile the picture is dropped.
      if (!path || !entry.isOpen) return;
      entry.close();
      await sendPicture(path, cropPicture);
    };
    const showBuiltIn = () => {
      entry.close();
      // Asked again here, since the rights may have changed after the first sheet was opened.
      if (mayChange()) showBuiltInSheet();
    };
    return (
      <Sheet title="更换头像">
        <div className={styles.ways}>
          <Row icon={LayoutGrid} hue="#9160e0" title="系统头像" onPress={showBuiltIn} />
          <Row icon={Camera} hue="#2e86e6" title="拍照" onPress={() => void pick('camera')} />
          <Row icon={Images} hue="#12a37f" title="从手机相册选择" onPress={() => void pick('gallery')} />
        </div>
        <Cancel entry={entry} />
      </Sheet>
    );
  });
};

function showBuiltInSheet(): void {
  showSheet('built_in_avatar', (entry) => (
    <Sheet title="选择系统头像">
      <div className={styles.faces}>
        {builtIn.map((index) => (
          <button
            key={index}
            type="button"
            aria-label={`系统头像${index + 1}`}
            onClick={() => {
              // A second tap on a sheet that is already closed must not send another avatar.
              if (!entry.isOpen) return;
              entry.close();
              void uploadAvatar({ index });
            }}
          >
            <img src={`/${ProfilePrivilegeHelper.systemAvatarAsset(index)}`} alt="" />
          </button>
        ))}
      </div>
      <Cancel entry={entry} />
    </Sheet>
  ));
}
