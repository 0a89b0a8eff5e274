import Swiper from 'swiper';

// The phone may be drawn smaller than it is; what is held stays under the finger.
Swiper.use(({ swiper, on }) => {
  on('touchStart', () => {
    swiper.params.touchRatio = swiper.el.offsetWidth / (swiper.el.getBoundingClientRect().width || 1);
  });
});

export { Autoplay } from 'swiper/modules';
export { Swiper };
