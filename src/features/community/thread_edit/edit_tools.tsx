/*
 * Gives the writer buttons for pictures, a video, emoji and putting the keyboard away, with the
 * picture count or the video's length beside them. The two media buttons hide the keyboard, ask
 * for a source in a sheet and then call the form, whose new state is drawn here in turn.
 */
import { Images, Keyboard, KeyboardOff, type LucideIcon, Smile, Video } from 'lucide-react';
import type { ReactNode } from 'react';
import { useStore } from '@/core/state/use_store';
import type { EmojiKeyboard } from '@/kit/emoji/emoji_keyboard';
import { Icon } from '@/kit/widgets/icon';
import styles from './edit_tools.module.css';
import { showMediaSourceSheet } from './media_source_sheet';
import { mostPictures, type ThreadEditController } from './thread_edit_controller';
import { formatThreadVideoDuration } from './video_preview';

interface ToolsProps {
  form: ThreadEditController;
  /**
   * `isOpen` picks both icon and word of one button: 键盘 while it is open, 表情 otherwise.
   */
  keyboard: EmojiKeyboard;
  hideKeyboard: () => void;
}

/** What can be put into the post beside letters. */
export function EditTools({ form, keyboard, hideKeyboard }: ToolsProps) {
  const { pictures, video, duration } = useStore(form);
  const choosePictures = async () => {
    hideKeyboard();
    const source = await showMediaSourceSheet('图片');
    // No source means that the sheet was left without a choice, and the draft stays untouched.
    // Pictures have a method for each source, whereas `selectVideo` takes the source itself.
    if (source) await (source === 'camera' ? form.takePhoto() : form.selectImages());
  };
  const chooseVideo = async () => {
    hideKeyboard();
    const source = await showMediaSourceSheet('视频');
    if (source) await form.selectVideo(source);
  };
  // Each kind of media disables the button of the other: with 3 pictures the video button is off,
  // while more pictures can still be added and the count reads 3/18.
  return (
    <div className={styles.tools}>
      <Tool icon={Images} disabled={video !== undefined} onPress={() => void choosePictures()}>
        图片
      </Tool>
      <Tool icon={Video} disabled={pictures.length > 0} onPress={() => void chooseVideo()}>
        视频
      </Tool>
      <p>
        {pictures.length > 0 && (
          <span>
            {pictures.length}/{mostPictures}
          </span>
        )}
        {video && <span>{formatThreadVideoDuration(duration)}</span>}
      </p>
      <Tool icon={keyboard.isOpen ? Keyboard : Smile} onPress={() => void keyboard.toggle()}>
        {keyboard.isOpen ? '键盘' : '表情'}
      </Tool>
      <Tool icon={KeyboardOff} onPress={hideKeyboard}>
        收起
      </Tool>
    </div>
  );
}

/**
 * The button made from these cancels `mousedown`, whose default would move the focus out of the
 * text; the click still arrives.
 */
interface ToolProps {
  icon: LucideIcon;
  disabled?: boolean;
  onPress: () => void;
  children: ReactNode;
}

/** A press on it leaves the cursor in the text. */
const Tool = ({ icon, disabled, onPress, children }: ToolProps) => (
  <button type="button" disabled={disabled} onMouseDown={(event) => event.preventDefault()} onClick={onPress}>
    <Icon of={icon} size={23} />
    {children}
  </button>
);
