import { host } from '@/platform/host';

/** One secret on the device, encrypted; an empty text removes it. */
const credential = (type: string) => ({
  read: (): Promise<string> => host.secureStore.read(`credential_${type}`).then((value) => value ?? ''),
  save: (value: string): Promise<void> =>
    value === '' ? host.secureStore.remove(`credential_${type}`) : host.secureStore.write(`credential_${type}`, value),
});

const userGuid = credential('userGuid');
const userToken = credential('userToken');
const deviceGuid = credential('deviceGuid');
const loginSignature = credential('qrLoginSignature');

/** What signs a person in. */
export const CredentialManager = {
  saveUserGuid: userGuid.save,
  readUserGuid: userGuid.read,
  saveUserToken: userToken.save,
  /** The account that belongs to this device itself, whoever is signed in. */
  saveDeviceGuid: deviceGuid.save,
  readDeviceGuid: deviceGuid.read,
  saveLoginSignature: loginSignature.save,
  readLoginSignature: loginSignature.read,
};
