import { Linking } from 'react-native';

interface NewerVersion {
  force: boolean;
  msg: string;
  url: string;
}

const SAFE_ADDRESS = /^(https|itms-apps):/;

/** A whole newer program. The system fetches and installs it, and refuses one of another maker. */
export const UpdateModule = {
  /** Whether it can safely be had there. */
  accepts: (url: string) => SAFE_ADDRESS.test(url),

  async showUpdateDlg({ url }: NewerVersion) {
    await Linking.openURL(url);
  },
};
