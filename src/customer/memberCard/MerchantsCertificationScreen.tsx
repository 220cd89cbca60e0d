import { setStringAsync } from 'expo-clipboard';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Image, ScrollView, StyleSheet, Text, View } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormFooter } from '../../components/form/FormFooter';
import { Touchable } from '../../components/form/Touchable';
import { openHelpDoc } from '../../components/guide/openHelpDoc';
import { IconFont } from '../../components/icons/IconFont';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { useReading } from '../../components/list/useReading';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { pickImages } from '../../components/picture/pickImages';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { AppAlert } from '../../components/popup/AppAlert';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { AppConfig } from '../../core/AppConfig';
import { forVisitors } from '../../core/forVisitors';
import { t } from '../../core/texts/i18n';
import { captioned } from '../../core/texts/punctuation';
import { track } from '../../core/usage/track';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import { jumpToCustomerService } from '../../home/drawer/jumpToCustomerService';
import { navigationRef } from '../../navigation/navigationRef';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { MerchantsCertificationStore, PAPERS, PROTOCOL } from './MerchantsCertificationStore';

const HELP = 'MTc1';
const PRINT_HELP = 'MjI2';
const SERVICE = '客服';

interface Params {
  cardId: number;
  /** After an application. */
  onSaveSuccess?: () => void;
}

/** The agreement is filled in on a computer, and printed. */
async function copyAgreementLink() {
  await setStringAsync(forVisitors(`${AppConfig.commonWebDocUrl}helpCenter/doc/${HELP}`));
  AppAlert.alert(t('copyLinkSuccess'), t('downloadRuleTip'), [
    { text: t('writeRule'), onPress: () => openHelpDoc(HELP) },
    { text: t('howPrint'), onPress: () => openHelpDoc(PRINT_HELP) },
    { text: t('understood') },
  ]);
}

const originals = (docIds: string[]) => docIds.map((id) => getUrlFromAllByHeight.originDocURL(id));

/** The shop applies to WeChat as a merchant, before its card can be one of WeChat's. */
export const MerchantsCertificationScreen = observer(function MerchantsCertificationScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { cardId, onSaveSuccess } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new MerchantsCertificationStore(cardId));
  const { emptiness } = useReading(() => store.load());
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.isTouched });
  const { record, enableEdit } = store;
  const [primary, secondary] = store.categoryNames;

  const choose = (title: string, options: string[], onChoose: (name: string) => void) =>
    ActionSheet.showActionSheetWithOptions(
      { title, options, cancelText: t('cancel') },
      (index) => options[index] && onChoose(options[index]),
    );

  function chooseSecondary() {
    if (!record.primaryCategoryId) return AppAlert.alert(t('firstSelPrimaryCategory'));
    choose(t('secondaryCategory'), store.top2Category, (name) => store.chooseSecondary(name));
  }

  async function pick(paper: (typeof PAPERS)[number][0]) {
    const [path] = enableEdit ? await pickImages({ isPaper: paper === PROTOCOL }) : [];
    if (path) store.setPicture(paper, path);
  }

  async function submit() {
    if (!store.isComplete) return Toast.show(t('allPicturesNeeded'));
    const message = t('vipCardSubmitTip');
    const confirmBtnTxt = t('submit');
    if (!(await asyncConfirmAlert({ message, confirmBtnTxt, showCancelBtn: true }))) return;
    try {
      await withLoading(() => store.saveMCRecord());
      Toast.success(t('submitSuccess'));
      track('UA_VIPCARD', { step: '提交子商户' });
      onSaveSuccess?.();
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('wechatCardPre')}
        navigationRightItem={t('lookHelpDoc')}
        onRightClickHandler={() => openHelpDoc(HELP)}
        onLeftClickHandler={leave}
        enableBackToHome={enableEdit ? 'ask' : 'always'}
      />
      {store.isLoaded ? (
        <DuoContentSafeAreaView>
          <ScrollView>
            {store.isRefused ? <Refusal rem={record.rem} remImgs={record.remImgs} /> : null}
            <SeparatorLine height={10} transparent />
            <FormEditorCell
              title={t('primaryCategory')}
              required
              value={primary}
              placeholder={t('pleaseSelect')}
              readOnly={!enableEdit}
              onPress={
                enableEdit
                  ? () =>
                      choose(t('primaryCategory'), store.top1Category, (name) =>
                        store.choosePrimary(name),
                      )
                  : undefined
              }
              showSeparator
            />
            <FormEditorCell
              title={t('secondaryCategory')}
              required
              value={secondary}
              placeholder={t('pleaseSelect')}
              readOnly={!enableEdit}
              onPress={enableEdit ? chooseSecondary : undefined}
            />
            <SeparatorLine />
            <FormEditorCell title={t('copyAgreementLink')} onPress={copyAgreementLink} />
            {PAPERS.map(([local, saved, tips]) => (
              <CertificateItem
                key={local}
                tips={t(tips)}
                file={record[local] || getUrlFromAllByHeight.originDocURL(record[saved])}
                onPress={() => pick(local)}
              />
            ))}
            <Text style={styles.heading}>{t('licenseeInfo')}</Text>
            {(['vxEntName', 'vxBizLicenceNo', 'vxWechatOfficialAccounts', 'vxAppId'] as const).map(
              (name) => (
                <OwnerInfoItem key={name} title={`${t(name)}:`} value={record[name]} />
              ),
            )}
          </ScrollView>
          <FormFooter text={store.confirmBtnTitle} disabled={!enableEdit} onClick={submit} />
        </DuoContentSafeAreaView>
      ) : (
        emptiness
      )}
    </Page>
  );
});

/** Why WeChat said no. */
function Refusal({ rem = '', remImgs = [] }: { rem?: string; remImgs?: string[] }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const show = () => navigationRef.navigate('NewImageBrowerScreen', { photos: originals(remImgs) });
  return (
    <View style={styles.notice}>
      <Text style={styles.reason}>{captioned(t('wechatCardPreFileR'), rem)}</Text>
      <View style={styles.links}>
        {remImgs.length ? (
          <Touchable accessibilityRole="button" onPress={show}>
            <Text style={styles.link}>
              {remImgs.map((_id, index) => t('viewRefusalPicture', { num: index + 1 })).join(' ')}
            </Text>
          </Touchable>
        ) : null}
        {rem.includes(SERVICE) ? (
          <Touchable
            accessibilityRole="button"
            onPress={() => jumpToCustomerService(navigationRef)}
          >
            <Text style={styles.link}>{t('getSerWechat')}</Text>
          </Touchable>
        ) : null}
      </View>
    </View>
  );
}

/** A picture of a paper, or the place for one. */
export function CertificateItem(props: { tips: string; file?: string; onPress: () => void }) {
  const { tips, file, onPress } = props;
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  return (
    <View style={styles.paper}>
      <Touchable
        style={styles.picture}
        accessibilityRole="button"
        accessibilityLabel={tips}
        onPress={onPress}
      >
        {file ? (
          <Image style={StyleSheet.absoluteFill} source={{ uri: file }} resizeMode="cover" />
        ) : (
          <IconFont name="ic_image" size={34} color={theme.colors.qk_tertiaryInfoColor} />
        )}
      </Touchable>
      <Text style={styles.tips}>{tips}</Text>
    </View>
  );
}

export function OwnerInfoItem({ title = '', value = '' }: { title?: string; value?: string }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.owner}>
      <Text style={styles.ownerTitle}>{title}</Text>
      <Text style={styles.ownerValue}>{value}</Text>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    notice: {
      gap: 8,
      paddingVertical: 10,
      paddingHorizontal: 20,
      backgroundColor: colors.qk_secondaryNoticeBackgroundColor,
    },
    reason: { ...text.note, color: colors.qk_redColor },
    links: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', gap: 12 },
    link: { ...text.note, color: colors.qk_primaryColor },
    paper: { marginTop: 16, marginHorizontal: 20, alignItems: 'center' },
    picture: {
      width: '100%',
      maxWidth: 460,
      aspectRatio: 355 / 184,
      alignItems: 'center',
      justifyContent: 'center',
      overflow: 'hidden',
      borderRadius: 5,
      backgroundColor: colors.qk_primaryFillColor,
    },
    tips: { ...text.note, marginVertical: 10 },
    heading: { ...text.heading, margin: 20 },
    owner: {
      minHeight: 40,
      flexDirection: 'row',
      marginHorizontal: 20,
      paddingVertical: 10,
      borderBottomWidth: 1,
      borderBottomColor: colors.qk_primarySeparatorColor,
    },
    ownerTitle: { ...text.note, width: '35%' },
    ownerValue: { ...text.note, flex: 1 },
  });
}
