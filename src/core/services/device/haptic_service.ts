/*
 * Passes three kinds of touch feedback straight on to the phone.
 */
import { phone } from '@/platform/phone';

export const HapticService = {
  lightImpact: (): void => phone.haptic('light'),
  mediumImpact: (): void => phone.haptic('medium'),
  selectionClick: (): void => phone.haptic('selection'),
};
