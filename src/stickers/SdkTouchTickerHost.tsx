import type { ReactNode } from 'react';
import { ReportingImage } from '../components/picture/ReportingImage';
import { Alert } from '../components/popup/Alert';
import { Toast } from '../components/popup/Toast';
import { useTheme } from '../components/theme/ThemeKit';
import type { Screen } from '../navigation/ScreenProps';
import type { HostServices } from './package/TouchStickerContext';
import { TouchTicker } from './package/TouchTicker';
import { TouchStickersConfig } from './TouchStickersConfig';

const config = new TouchStickersConfig();
const other = { ImageClz: ReportingImage, Alert, Toast } as HostServices;

/** Gives the package's pages the application's server, language and theme. */
export function SdkTouchTickerHost({ children }: { children: ReactNode }) {
  const { isDark } = useTheme();
  return (
    <TouchTicker config={config} other={other} themeType={isDark ? 'dark' : 'light'}>
      {children}
    </TouchTicker>
  );
}

export function inHost(Page: Screen): Screen {
  return (props: object) => (
    <SdkTouchTickerHost>
      <Page {...props} />
    </SdkTouchTickerHost>
  );
}
