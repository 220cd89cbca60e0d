import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { PlatformSession } from '../PlatformSvc';
import { OneKeyDownload } from './OneKeyDownload';

/** The pictures of all suppliers' goods. */
export function OneKeyDownloadListScreen({
  navigation,
  route,
}: ScreenProps<PlatformSession | undefined>) {
  const { slbUrl = '', sessionId = '' } = route.params ?? {};
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('oneKeyDownloadImage')}
        statusBarStyle="dark-content"
        themeStyle="default"
      />
      <DuoContentSafeAreaView>
        <OneKeyDownload navigation={navigation} slbUrl={slbUrl} sessionId={sessionId} />
      </DuoContentSafeAreaView>
    </Page>
  );
}
