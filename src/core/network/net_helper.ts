import { downloacFile } from './download';
import { httpPost } from './http_post';
import { createDevicePayload } from './request_protocol';
import { httpPostFormData, httpPostRawBytes, uploadFileHttp } from './uploads';

/** Everything that the client asks of its service. Every operation gives an answer; none throws. */
export const NetHelper = {
  httpPost,
  httpPostFormData,
  httpPostRawBytes,
  uploadFileHttp,
  downloacFile,
  /** For the services that make their own requests. */
  createDevicePayloadForHeader: () => createDevicePayload(),
};
