import { Linking } from 'react-native';

interface NewerVersion {
  force: boolean;
  msg: string;
  url: string;
}

/** A whole newer program. The system fetches and installs it, and refuses one of another maker. */
export const UpdateModule = {
  /** Whether it can safely be had there. */
  accepts: (url: string) => /^(https|itms-apps):/.test(url),

  async showUpdateDlg({ url }: NewerVersion) {
    await Linking.openURL(url);
  },
};
