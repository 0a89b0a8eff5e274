export { default as Swiper } from 'swiper';
export { Autoplay } from 'swiper/modules';
