/*
 * Slides a row in from the bottom after a delay that grows with its place: by default rows 0, 1
 * and 2 get 0, 60 and 120.
 */
import type { ComponentProps } from 'react';
import { SlideInWidget } from '@/kit/animation/entrance';

/**
 * The other props are spread last, so a `delay` given by the caller replaces the computed one.
 */
type AnimatedListItemProps = ComponentProps<typeof SlideInWidget.fromBottom> & { index: number; step?: number };

/** Rows that come one after the other. */
export const AnimatedListItem = ({ index, step = 60, ...props }: AnimatedListItemProps) => (
  <SlideInWidget.fromBottom delay={index * step} {...props} />
);
