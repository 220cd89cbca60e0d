import { Linking } from 'react-native';

interface NewerVersion {
  force: boolean;
  msg: string;
  url: string;
}

/** A whole newer program. The system fetches and installs it, and refuses one of another maker. */
export const UpdateModule = {
  async showUpdateDlg({ url }: NewerVersion) {
    if (!/^(https|itms-apps):/.test(url)) throw new Error(`No safe address: ${url}`);
    await Linking.openURL(url);
  },
};
