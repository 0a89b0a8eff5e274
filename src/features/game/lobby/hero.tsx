/*
 * Shows the promotions, or a single game in their place, as a sliding picture with two buttons and
 * a row of bars beneath. The carousel reports its place through onChange, and that one number
 * decides what the main button opens and which bar is lit. Taps on a picture and on the button
 * both end in onOpen, and the wanted notifier tells the button when its slide is still being
 * opened.
 */
import { useState } from 'react';
import { navigator } from '@/core/router/navigator';
import type { ValueNotifier } from '@/core/state/notifier';
import { useValue } from '@/core/state/use_store';
import type { Game, GamePromotion } from '@/domain/models/game';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import { Carousel } from '@/kit/sliding/carousel';
import { Button } from '@/kit/widgets/button';
import styles from './game_page.module.css';
import type { HeroSlide } from './game_page_controller';

interface HeroProps {
  slides: readonly HeroSlide[];
  promotions: readonly GamePromotion[];
  /** What was tapped and has not opened yet. */
  wanted: ValueNotifier<Game | GamePromotion | undefined>;
  onOpen: (slide: HeroSlide) => void;
}

/**
 * Promotion 7 that leads to game 12 gives "7:12", and a game standing alone gives ":12".
 */
const keyOf = ({ promotion, game }: HeroSlide) => `${promotion?.id ?? ''}:${game?.id ?? ''}`;

/** The large picture of the lobby: what is on, one after the other. */
export function Hero({ slides, promotions, wanted, onOpen }: HeroProps) {
  const [at, setAt] = useState(0);
  // Holds the place inside the list should it become shorter: place 4 of three slides reads slide
  // 2. There must be at least one slide, which the page checks before it draws this.
  const shown = slides[Math.min(at, slides.length - 1)]!;
  const asked = useValue(wanted);
  // The promotion goes before the game, in the same order as openSlide, so this compares the very
  // object that was handed to the flow.
  const isAsked = asked !== undefined && asked === (shown.promotion ?? shown.game);
  return (
    <section className={styles.hero}>
      <Carousel items={slides} keyOf={keyOf} interval={4000} speed={420} dots="none" onChange={setAt}>
        {(slide) => {
          // An empty promotion name falls back to the game's name, so that the picture button has
          // a label where one exists.
          const name = slide.promotion?.name || slide.game?.name || '';
          return (
            <button type="button" className={styles.slide} aria-label={name} onClick={() => onOpen(slide)}>
              {slide.image === '' ? (
                <img src="/images/game/gamebg.webp" alt="" />
              ) : (
                <KxCachedImage path={slide.image} placeholder="largePoster" />
              )}
            </button>
          );
        }}
      </Carousel>
      <div className={styles.go}>
        <Button busy={isAsked} onClick={() => onOpen(shown)}>
          立即前往
        </Button>
        <Button look="plain" onClick={() => void navigator.push('/game/activities', { promotions })}>
          更多活动
        </Button>
      </div>
      {slides.length > 1 && (
        <div className={styles.bars} aria-hidden>
          {slides.map((slide, place) => (
            <i key={keyOf(slide)} className={place === at ? styles.here : ''} />
          ))}
        </div>
      )}
    </section>
  );
}
