import { httpPost } from './http_post';
import { createDevicePayload } from './request_protocol';

/** Everything that the client asks of its service. Every operation gives an answer; none throws. */
export const NetHelper = {
  httpPost,
  /** For the services that make their own requests. */
  createDevicePayloadForHeader: () => createDevicePayload(),
};
