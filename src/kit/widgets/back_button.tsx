import { ChevronLeft, X } from 'lucide-react';
import type { ButtonHTMLAttributes } from 'react';
import { navigator } from '@/core/router/navigator';
import { IconButton } from './button';
import { Icon } from './icon';

/** The way out of a page. `cross`: the page is left without what it is for. */
export const BackButton = ({
  cross,
  onClick = () => void navigator.back(),
  ...rest
}: ButtonHTMLAttributes<HTMLButtonElement> & { cross?: boolean }) => (
  <IconButton label={cross ? '关闭' : '返回'} onClick={onClick} {...rest}>
    <Icon of={cross ? X : ChevronLeft} size={24} />
  </IconButton>
);
