export { Delivery, type DeliveryKeys } from './delivery';
