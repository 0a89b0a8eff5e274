import { type ReactNode, useState } from 'react';
import { ServerConfig } from '@/core/globals/server_config';
import { useWatched } from '@/core/state/watched';
import type { Ad } from '@/domain/models/ad';
import { KeptPlace } from '@/kit/visibility/kept_place';

interface AdPlaceProps {
  ads: readonly Ad[];
  /** Gives the place its size, margins and corners. */
  className: string;
  /** Mostly there is none: nothing is kept free for it, and one that comes late stays away. */
  isRare?: boolean;
  children: () => ReactNode;
}

/** A place for advertisements, kept free while the service has not named any yet. */
export function AdPlace({ ads, isRare = false, ...rest }: AdPlaceProps) {
  const areComing = useWatched(ServerConfig, ({ adsAreComing }) => adsAreComing);
  const [isLate] = useState(areComing);
  if (isRare && isLate) return null;
  return <KeptPlace isComing={areComing} isFull={ads.length > 0} {...rest} />;
}
