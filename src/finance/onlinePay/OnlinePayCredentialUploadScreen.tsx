import { observer } from 'mobx-react-lite';
import { ScrollView } from 'react-native';
import { FormFooter } from '../../components/form/FormFooter';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { UploadSvc } from '../../net/UploadSvc';
import { leaveApplication } from './leaveApplication';
import { OnlinePayCredentialsInfoCell } from './OnlinePayCredentialsInfoCell';

/** The last step of the application: photos of the documents, and off it goes. */
export const OnlinePayCredentialUploadScreen = observer(function OnlinePayCredentialUploadScreen({
  navigation,
}: ScreenProps) {
  const store = stores.onlinePayApplyStore;

  async function upload(paramKey: string, uri: string) {
    store.setPhoto(paramKey, await UploadSvc.uploadFile(uri));
  }

  async function submit() {
    try {
      await withLoading(() => store.submit());
      Toast.success(t('submitSuccess'));
      leaveApplication(navigation);
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('documentPhotos')} />
      <DuoContentSafeAreaView>
        <ScrollView>
          {store.credentialsItems.map((item) => (
            <OnlinePayCredentialsInfoCell
              key={item.title}
              {...item}
              photos={store.application.photos}
              onUpload={upload}
            />
          ))}
        </ScrollView>
        <FormFooter text={t('submit')} onClick={submit} />
      </DuoContentSafeAreaView>
    </Page>
  );
});
