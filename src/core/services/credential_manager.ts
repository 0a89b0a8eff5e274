import { host } from '@/platform/host';

const write = (type: string, value: string): Promise<void> =>
  value === '' ? host.secureStore.remove(`credential_${type}`) : host.secureStore.write(`credential_${type}`, value);

/** What signs a person in, encrypted on the device. An empty text removes it. */
export const CredentialManager = {
  saveUserGuid: (guid: string): Promise<void> => write('userGuid', guid),
  saveUserToken: (token: string): Promise<void> => write('userToken', token),
  saveLoginSignature: (signature: string): Promise<void> => write('qrLoginSignature', signature),
  readLoginSignature: (): Promise<string | null> => host.secureStore.read('credential_qrLoginSignature'),
};
