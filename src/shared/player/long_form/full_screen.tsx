import { navigator } from '@/core/router/navigator';
import { restoreScreen } from '@/core/services/device/screen';
import { phone } from '@/platform/phone';
import type { LongFormVideoController } from './long_form_video_controller';
import { LongFormVideoView } from './long_form_video_view';

/** Turns the phone and gives the film all of it, until the answered function is called or the person goes back. */
export function openFullScreen(player: LongFormVideoController, onLeft: () => void): () => void {
  const { width, height } = player.core.state;
  const staysUpright = player.config.fullScreen === 'as the film' && width < height;
  phone.allowOrientations([staysUpright ? 'portrait' : 'landscape']);
  phone.systemBars.value = { ...phone.systemBars.value, visible: false };
  const entry = navigator.open({
    kind: 'page',
    name: 'full_screen_video',
    transition: 'none',
    enlarges: true,
    view: () => <LongFormVideoView player={player} isFullScreen />,
  });
  void entry.result.then(() => {
    restoreScreen();
    onLeft();
  });
  return () => entry.close();
}
