import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { endEditing } from '../../components/form/endEditing';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormFooter } from '../../components/form/FormFooter';
import { Touchable } from '../../components/form/Touchable';
import { NewbieTaskManager } from '../../components/guide/newbie/NewbieTaskManager';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import { useReading } from '../../components/list/useReading';
import { useRenewal } from '../../components/list/useRenewal';
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { AppConfig } from '../../core/AppConfig';
import { AppStorage } from '../../core/AppStorage';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { AppMarketConfig } from '../../core/market/AppMarketConfig';
import { tellUnreached } from '../../core/market/tellUnreached';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useDuoNewbieActivity } from '../../duo/useDuoNewbieActivity';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import { navigationRef } from '../../navigation/navigationRef';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { backPress } from '../../platform/backPress';
import { CardEditor } from './CardEditor';
import { CardPreview } from './CardPreview';
import { NEVER_APPLIED, remindsOfFailure } from './cardRules';
import { leaveCardEditing } from './leaveCardEditing';
import { uploadCardPictures } from './uploadCardPictures';
import { VIPCardStore } from './VIPCardStore';
import { VipCardShareModal } from './VipCardShareModal';
import { shouldBlockWechatAppSave } from './wechatApps';

interface Params {
  store?: VIPCardStore;
  forceEdit?: boolean;
  /** Leaving returns to the first page. */
  isFromByPage?: boolean;
  backPage?: string;
}

const QUIET_SINCE = 'vipCardAuditQuietSince';
const PASSED = 2;
const { editVipCard, editWXAuth } = Features.appMarket;

const step = (name: string) => track('UA_VIPCARD', { step: name });

/** The shop's membership card: shown, edited, reviewed by WeChat, and sent to customers. */
export const VIPCardIndexScreen = observer(function VIPCardIndexScreen({
  navigation,
  route,
}: ScreenProps<Params | undefined>) {
  const { forceEdit, isFromByPage, backPage } = route.params ?? {};
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => route.params?.store ?? new VIPCardStore());
  const page = useDuoNewbieActivity();
  const { defaultTemplate: card, isEdit } = store;
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });

  const { emptiness } = useReading(async () => {
    await stores.commonStore.getShopCardId();
    await store.loadTemplateData();
    await store.handleAppIdList().catch(showError);
    await store.getMultiParam().catch(() => undefined);
    if (forceEdit && store.containDefaultTemplate() && store.enableEdit) store.setEditStatus(true);
    // It may have opened ready for editing.
    if (store.isEdit) NewbieTaskManager.shared().report('createVipCardEdit');
    const quietSince = await AppStorage.load<number>({ key: QUIET_SINCE }).catch(() => 0);
    if (page.valid() && remindsOfFailure(store.defaultTemplate.subMchAuditFlag, quietSince)) {
      AppAlert.alert(t('auditReminder'), t('wechatAuthenticationFailed'), [
        {
          text: t('dontRemindNearFuture'),
          onPress: () => AppStorage.save({ key: QUIET_SINCE, data: Date.now() }),
        },
        { text: t('viewDetails'), onPress: openCertification },
      ]);
    }
  });

  const follow = useRenewal(() => store.loadTemplateData());
  useEffect(() => {
    step('会员卡首页');
    return EventBus.on(EventTypes.CHANGE_VIP_CARD, follow);
  }, [follow]);

  useEffect(
    () =>
      backPress.subscribe(() => {
        if (!navigation.isFocused() || !store.isEdit || !store.containDefaultTemplate())
          return false;
        leaveCardEditing(store);
        return true;
      }),
    [navigation, store],
  );

  function goBack() {
    if (store.containDefaultTemplate() && isEdit) return leaveCardEditing(store);
    if (backPage) navigation.navigate(backPage);
    else if (isFromByPage) navigation.popToTop();
    else leave();
  }

  function edit() {
    if (!PermissionSvc.hasPermissionAndShowMessage(editVipCard)) return;
    store.setEditStatus(true);
    if (!store.isEdit) AppAlert.alert(t('cantEditVipCard'));
  }

  async function save() {
    endEditing();
    const isNew = !card.id;
    try {
      await withLoading(async () => {
        await uploadCardPictures(card);
        step(isNew ? '创建' : '修改');
        if (shouldBlockWechatAppSave(isNew, store.appIdList, store.selectAppIDItem)) {
          throw new Error(t('pleaseSelWechatApp'));
        }
        if (isNew && store.selectAppIDItem) card.change({ appId: store.selectAppIDItem.appId });
        await store.saveTemplate(card);
        const { wxAuditFlag } = card;
        if (store.isIndependentDeployment && wxAuditFlag === PASSED) await store.commitCardToWX();
        if (!stores.commonStore.shopCardId && card.id) await store.changeCard(card.id);
        store.setEditStatus(false);
        await store.renew();
      });
      Toast.success(t('saveSuccess'));
      NewbieTaskManager.shared().report('createVipCardEditSave');
    } catch (error) {
      showError(error);
    }
  }

  function openCertification() {
    if (!PermissionSvc.hasPermissionAndShowMessage(editWXAuth)) return;
    if (tellUnreached('messenger')) return;
    const params = {
      cardId: store.defaultTemplate.id,
      onSaveSuccess: () => store.loadTemplateData().catch(showError),
    };
    const apply = () => {
      step('子商户申请');
      navigation.navigate('MerchantsCertificationScreen', params);
    };
    if (store.defaultTemplate.subMchAuditFlag !== NEVER_APPLIED) return apply();
    step('子商户介绍');
    navigation.navigate('WebScreen', {
      url: `${AppConfig.commonWebDocUrl}jump/wxCardDesc`,
      messageHandler(message: { eventName?: string }) {
        if (message?.eventName !== 'wxCardDescConfirm') return;
        navigationRef.pop();
        apply();
      },
    });
  }

  const submitToWechat = () =>
    AppAlert.alert(t('reminder'), t('cantChangeNameTip'), [
      { text: t('cancel') },
      {
        text: t('sureSubmit'),
        onPress: async () => {
          try {
            await withLoading(() => store.commitCardToWX());
            Toast.success(t('waitResultAfterSubmit'));
            store.loadDefaultTemplate().catch(() => undefined);
          } catch (error) {
            showError(error);
          }
        },
      },
    ]);

  async function send() {
    try {
      const shared = await withLoading(async () => {
        await store.getVipCardRedirectType();
        const isMini = Boolean(store.redirectType) || (await AppMarketConfig.isMallOpen());
        if (isMini) await store.fetchWxShareId();
        return { isMini, shareURL: await store.fetchShareURL() };
      });
      if (page.valid()) {
        VipCardShareModal.show({ ...shared, card, shareId: store.shareId ?? '' });
      }
    } catch (error) {
      showError(error);
    }
  }

  const isKnown = Boolean(card.id) || isEdit;
  const mayEdit =
    !stores.commonStore.isSpecialAccount && PermissionSvc.hasPermission(editVipCard) && !isEdit;
  const [headline, action] = store.wxTips;
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('vipCard')}
        navigationRightItem={
          mayEdit && isKnown ? (
            <NewbieTaskWrapper taskStepKey="createVipCardEdit">
              <Touchable hitSlop={10} accessibilityRole="button" onPress={edit}>
                <Text style={styles.link}>{t('edit')}</Text>
              </Touchable>
            </NewbieTaskWrapper>
          ) : undefined
        }
        onLeftClickHandler={goBack}
      />
      {isKnown ? (
        <DuoContentSafeAreaView>
          <ScrollView keyboardShouldPersistTaps="handled">
            <CardPreview card={card} />
            {isEdit ? (
              <CardEditor
                card={card}
                templates={store.templateDataSource}
                apps={store.appIdList}
                app={store.selectAppIDItem}
                onApp={store.handleAppId}
                onCard={store.setTemplate}
              />
            ) : (
              <>
                <FormEditorCell
                  title={t(headline)}
                  value={t(action)}
                  onPress={openCertification}
                  showSeparator
                />
                {store.enableCommitToWX ? (
                  <FormEditorCell
                    title={t('submitCardToWechat')}
                    onPress={submitToWechat}
                    showSeparator
                  />
                ) : null}
                <FormEditorCell
                  title={t('wechatCardSet')}
                  onPress={() => navigation.navigate('VipCardSettingScreen', { store })}
                  showSeparator
                />
                {store.enableMultiCard ? (
                  <FormEditorCell
                    title={t('vipCards')}
                    onPress={() => navigation.navigate('CardListScreen')}
                    showSeparator
                  />
                ) : null}
                {PermissionSvc.hasPermission(Features.customer.query) ? (
                  <FormEditorCell
                    title={t('cardVisitors')}
                    onPress={() => navigation.navigate('UnbindVipCardCustomerScreen')}
                  />
                ) : null}
              </>
            )}
          </ScrollView>
          {isEdit ? (
            <NewbieTaskWrapper taskStepKey="createVipCardEditSave" isAbove autoDone={false}>
              <FormFooter text={t('save')} onClick={save} />
            </NewbieTaskWrapper>
          ) : (
            <FormFooter text={t('sendVipCard')} onClick={send} />
          )}
        </DuoContentSafeAreaView>
      ) : (
        emptiness
      )}
    </Page>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    link: texts(theme).link,
  });
}
