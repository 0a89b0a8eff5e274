import { int, object, type RecordOf, record } from '../parse';
import { VideoModel } from './video';

/** A video that the viewer has paid for. */
export const BuyVideo = record(
  {
    id: int,
    pay_price: int, // fen
    pay_time: int, // ms
    video: object(VideoModel),
  },
  { checked: { user_id: int, video_id: int } },
);
export type BuyVideo = RecordOf<typeof BuyVideo>;
