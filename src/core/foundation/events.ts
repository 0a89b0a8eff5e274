/** The service no longer knows this device: an upload was answered so. */
export class LoginOutEvent {}

/** Stops the upload of this file. */
export class StopUploadFileEvent {
  constructor(readonly path: string) {}
}
