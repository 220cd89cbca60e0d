import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { AppAlert } from '../../components/popup/AppAlert';
import { SaveKey } from '../../core/saving/SaveKey';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { memberCardApi } from '../card/memberCardApi';
import { CareEditorPage } from '../care/CareEditorPage';
import { CardEditor } from './CardEditor';
import { DefaultCardModel } from './CardModel';
import { CardPreview } from './CardPreview';
import { uploadCardPictures } from './uploadCardPictures';
import { VIPCardStore } from './VIPCardStore';
import { shouldBlockWechatAppSave } from './wechatApps';

/** Makes a further card, for a business that has several. */
export const AddNewCardScreen = observer(function AddNewCardScreen(
  props: ScreenProps<{ onSuccess?: () => void } | undefined>,
) {
  const [store] = useState(() => new VIPCardStore());
  const [saveKey] = useState(() => new SaveKey('further member card'));
  const [isLoaded, setLoaded] = useState(false);
  const [load] = useState(() => async () => {
    await Promise.all([store.loadTemplate(), store.handleAppIdList()]);
    const [first] = store.templateDataSource;
    store.setTemplate(first ? new DefaultCardModel().on(first) : new DefaultCardModel());
    setLoaded(true);
  });
  const { defaultTemplate: card, appIdList, selectAppIDItem } = store;

  async function save() {
    await uploadCardPictures(card);
    if (shouldBlockWechatAppSave(true, appIdList, selectAppIDItem)) {
      throw new Error(t('pleaseSelWechatApp'));
    }
    if (selectAppIDItem) card.change({ appId: selectAppIDItem.appId });
    await saveKey.save((hashKey) =>
      memberCardApi.editCardTemplate({
        jsonParam: { ...card.record, hashKey },
        multiCard: true,
      }),
    );
    store.setTemplate(new DefaultCardModel());
    AppAlert.alert(t('vipCardNeedUpdateTip'));
  }

  return (
    <CareEditorPage
      {...props}
      title={t('createVipCard')}
      isReady={isLoaded}
      load={load}
      hasChanges={() => Boolean(card.shopName || card.localLogoFile || card.lModelDocId)}
      fault={() => undefined}
      save={save}
      onSaved={props.route.params?.onSuccess}
    >
      <CardPreview card={card} />
      <CardEditor
        card={card}
        templates={store.templateDataSource}
        apps={appIdList}
        app={selectAppIDItem}
        onApp={store.handleAppId}
        onCard={store.setTemplate}
      />
    </CareEditorPage>
  );
});
