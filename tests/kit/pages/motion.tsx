/*
 * Gathers the moving widgets of the kit on one page: things that slide by themselves, entrance
 * animations, follow buttons and a picture that waits until it is seen. The page holds no state;
 * the widgets run from the props given here, and the press handlers do nothing. Different delays
 * and durations make it possible to tell one movement from the next.
 */
import { AnimatedListItem } from '@/app/reserved/animated_list_item';
import { VisibilityLazyLoad } from '@/app/reserved/visibility_lazy_load';
import { coverPath } from '@/core/foundation/picture_source';
import { BounceWidget, FadeInWidget, ScaleInWidget, SlideInWidget, TapScaleWidget } from '@/kit/animation/entrance';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import { Carousel } from '@/kit/sliding/carousel';
import { MarqueeText } from '@/kit/sliding/marquee_text';
import { NoticeCapsule } from '@/kit/sliding/notice_capsule';
import { AdMark } from '@/kit/widgets/marks';
import { Card } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { Cover } from '@/shared/cards/cover';
import { FollowButton } from '@/shared/people/follow_button';
import { banners } from '../samples';
import styles from './kit.module.css';

/**
 * The carousels differ in their dots and take slices of `banners` that grow with their place: `at`
 * 0 gets indexes 0 and 1, `at` 1 gets 1 to 3 and `at` 2 gets 2 to 5, as far as the samples reach.
 * The image serves as the key, so a slice must not hold the same one twice. The empty block of 600
 * pixels pushes the lazy picture down the page; without it the picture could be in view from the
 * start and waiting could not be observed.
 */
export const Motion = () => (
  <Scaffold title="动态">
    <div className={styles.cards}>
      <NoticeCapsule onPress={() => {}}>
        新游戏 <b>云端棋局</b> 今天上线，周末开放组队对局
      </NoticeCapsule>
      {(['round', 'long', 'bars'] as const).map((dots, at) => (
        <Carousel
          key={dots}
          items={banners.slice(at, at + 2 + at)}
          keyOf={(image) => image}
          dots={dots}
          interval={1500}
          className={styles.banner}
        >
          {(image) => <Cover large markLeft={<AdMark />} className={styles.fill} path={coverPath(image, 2)} />}
        </Carousel>
      ))}
      <MarqueeText speed={60}>一行字从右边来，到左边去</MarqueeText>
      <div className={styles.row}>
        <FollowButton userId={1} followed={false} />
        <FollowButton userId={2} followed />
      </div>
      <div className={styles.four}>
        <FadeInWidget duration={600}>
          <Card>淡入</Card>
        </FadeInWidget>
        <ScaleInWidget delay={200}>
          <Card>放大</Card>
        </ScaleInWidget>
        <SlideInWidget.fromTop delay={200}>
          <Card>落下</Card>
        </SlideInWidget.fromTop>
        <BounceWidget>
          <Card>浮动</Card>
        </BounceWidget>
      </div>
      {[0, 1, 2].map((index) => (
        <AnimatedListItem key={index} index={index} step={150}>
          <TapScaleWidget onPress={() => {}}>
            <Card className={styles.pad}>第 {index + 1} 行</Card>
          </TapScaleWidget>
        </AnimatedListItem>
      ))}
      <div style={{ height: 600 }} />
      <VisibilityLazyLoad placeholderHeight={120}>
        {() => <KxCachedImage path={coverPath(banners[2]!, 2)} height={120} alt="看到才画" />}
      </VisibilityLazyLoad>
    </div>
  </Scaffold>
);
