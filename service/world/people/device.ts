/** What the client says about itself with every request. */
export interface Device {
  user_guid: string;
  device_id: string;
  tid: string;
  agent: string;
  qr_login_signature: string;
}
