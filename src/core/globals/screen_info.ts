import { phone } from '@/platform/phone';

let statusBar: number | undefined;

/** Sizes of the screen in page pixels, set by the splash and the home shell. */
export const ScreenInfo = {
  screenWidth: 0,
  screenHeight: 0,
  /** The height of a landscape video over the whole width. */
  videoHeight: 0,
  /** As it was at the first look. */
  get statusBarHeight(): number {
    statusBar ??= phone.insets.value.top;
    return statusBar;
  },
};
