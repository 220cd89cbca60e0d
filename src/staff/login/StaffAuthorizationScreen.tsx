import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import type { StaffItem } from '../../bill/editor/StaffItem';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormFooter } from '../../components/form/FormFooter';
import { RequiredMark } from '../../components/form/RequiredMark';
import { Touchable } from '../../components/form/Touchable';
import { NewbieTaskManager } from '../../components/guide/newbie/NewbieTaskManager';
import { IconFont } from '../../components/icons/IconFont';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { useReading } from '../../components/list/useReading';
import { PromptInputDialog } from '../../components/popup/PromptInputDialog';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { AuthShop } from '../ChainAuthShopSelectListStore';
import { isStaffPhone } from '../isStaffPhone';
import type { AuthorizedStaff } from '../StaffAuthStore';
import { ShopChooseCell } from '../shops/ShopChooseCell';
import type { BindResult } from '../staffApi';
import { AuthAccountInfoDialog } from './AuthAccountInfoDialog';
import { StaffAuthForm } from './StaffAuthForm';

interface Params {
  /** 1 for somebody who logs in to several shops. */
  isSpecialMode?: number;
  staff?: AuthorizedStaff;
  /** Somebody who was just hired. */
  person?: StaffItem;
  completeHandler?: () => void;
}

const hint = (key?: TextKey) => key && Toast.show(t(key));

/** Lets somebody of the staff log in, or changes in which shops he may. */
export const StaffAuthorizationScreen = observer(function StaffAuthorizationScreen(
  props: ScreenProps<Params | undefined>,
) {
  const { navigation, route } = props;
  const { isSpecialMode, staff, person, completeHandler } = route.params ?? {};
  const isSpecial = isSpecialMode === 1;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [form] = useState(() => {
    const opened = new StaffAuthForm(isSpecial, isSpecial ? staff : undefined);
    if (person) opened.chooseStaff(person);
    return opened;
  });
  const isBinding = useRef(false);
  const isFixed = Boolean(form.edited);

  // Saved without them, he would lose the shops that he has.
  const { unread } = useReading(async () => {
    if (form.edited) await form.loadSpecialAuthShops();
  });
  useEffect(() => form.stopCounting, [form]);

  /** Without a shop of the chain nothing else can be said. */
  const afterShop = (open: () => void) => () => (form.lacksShop ? hint('pleaseSelShop') : open());

  const chooseStaff = afterShop(() =>
    navigation.navigate('StaffSelectionScreen', {
      title: t('staff'),
      unAuthFlag: isSpecial ? 2 : 1,
      chainSelectedShop: form.chainSelectedShop,
      fromAuthStaffAddPosition: true,
      selectHandler: (chosen: StaffItem) => hint(form.chooseStaff(chosen)),
    }),
  );

  const askPhone = afterShop(() =>
    PromptInputDialog.show({
      title: t('phone'),
      keyboardType: 'phone-pad',
      defaultText: form.phone,
      findFault: (text) => (isStaffPhone(text) ? undefined : t('inputLegalPhoneNum')),
      onConfirm: form.typePhone,
    }),
  );

  const askCode = afterShop(() =>
    PromptInputDialog.show({
      title: t('verificationCode'),
      keyboardType: 'numeric',
      isCode: true,
      defaultText: form.code,
      onConfirm: form.setCode,
    }),
  );

  async function sendCode() {
    if (!form.phone) return hint('inputPhone');
    try {
      const isSent = await withLoading(form.sendCode);
      if (isSent && !form.codeNote) Toast.success(t('sendSuccess'));
    } catch (error) {
      showError(error as Error);
    }
  }

  function chooseShops() {
    navigation.navigate('ShopSelectionScreen', {
      onlyOwn: !stores.userStore.isBoss(),
      ids: form.authShops.map(({ id }) => id),
      onShopDidSelected: (shops: AuthShop[]) =>
        shops.length ? form.setShops(shops) : hint('selAuthShop'),
    });
  }

  function finish({ password, phone, staffName }: BindResult) {
    Toast.success(t('bindSuccess'));
    completeHandler?.();
    stores.staffStore.loadAllStaff();
    const leave = () => {
      navigation.goBack();
      if (!isSpecial) NewbieTaskManager.shared().report('employeeAuthDone');
    };
    if (form.hasPhone || !phone) return leave();
    AuthAccountInfoDialog.show({
      password: password || '******',
      authAccount: phone,
      staffName: staffName ?? '',
      mobile: form.phone,
      onConfirm: leave,
    });
  }

  async function bind() {
    if (form.fault) return hint(form.fault);
    if (isBinding.current) return;
    isBinding.current = true;
    try {
      finish(await withLoading(form.bind));
    } catch (error) {
      showError(error as Error);
    } finally {
      isBinding.current = false;
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t(isFixed ? 'editAuth' : 'bindAuth')}
        enableBackToHome="ask"
      />
      <DuoContentSafeAreaView>
        {unread ?? (
          <>
            <ScrollView>
              <SeparatorLine height={10} transparent />
              {form.isOfChain ? (
                <FormEditorCell
                  required
                  title={t('chainShops')}
                  placeholder={t('pleaseSelShop')}
                  value={form.chainSelectedShop?.name}
                  onPress={() =>
                    navigation.navigate('ChainAuthShopSelectLisScreen', {
                      chooseShopHandler: form.chooseChainShop,
                    })
                  }
                />
              ) : null}
              <FormEditorCell
                required
                title={t('staff')}
                placeholder={t('chooseStaff')}
                value={form.staff?.name}
                readOnly={isFixed}
                onPress={isFixed ? undefined : chooseStaff}
              />
              {form.hasPhone ? (
                <>
                  <FormEditorCell
                    required
                    title={t('phone')}
                    placeholder={t('inputMobile')}
                    value={form.phone}
                    readOnly={isFixed}
                    onPress={isFixed ? undefined : askPhone}
                  />
                  <View style={styles.code}>
                    <FormEditorCell
                      required
                      style={styles.codeField}
                      title={t('verificationCode')}
                      placeholder={t('inputVerificationCode')}
                      value={form.code}
                      onPress={askCode}
                    />
                    <Touchable hitSlop={10} accessibilityRole="button" onPress={sendCode}>
                      <Text style={[styles.send, form.secondsLeft !== undefined && styles.waiting]}>
                        {form.sendCodeText}
                      </Text>
                    </Touchable>
                  </View>
                  {form.codeNote ? <Text style={styles.codeNote}>{form.codeNote}</Text> : null}
                </>
              ) : null}
              {!form.hasPhone && !isSpecial && !form.isOfChain ? (
                <FormEditorCell
                  title={t('authAccount')}
                  placeholder={t('newAccountIssued')}
                  value={form.account}
                  onPress={() =>
                    navigation.navigate('StaffAccountScreen', { selectHandler: form.setAccount })
                  }
                />
              ) : null}
              {isSpecial ? <Shops form={form} onPress={chooseShops} /> : null}
            </ScrollView>
            <FormFooter text={t('allowLogin')} onClick={bind} />
          </>
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});

const Shops = observer(function Shops(props: { form: StaffAuthForm; onPress: () => void }) {
  const { form, onPress } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const count = form.authShops.length;
  return (
    <TouchableOpacity style={styles.shops} accessibilityRole="button" onPress={onPress}>
      <View style={styles.shopsHead}>
        <RequiredMark />
        <Text style={styles.shopsTitle}>{t('authShop')}</Text>
        <Text style={[styles.count, !count && styles.none]}>{`${t('selected')} ${count}`}</Text>
        <IconFont name="ic_arrow_10" size={10} color="#8C8C8C" />
      </View>
      {form.authShops.map(({ id, name, addr, logoFileId }) => (
        <ShopChooseCell
          key={id}
          canChecked={false}
          title={name}
          subTitle={addr}
          imageSource={logoFileId}
        />
      ))}
    </TouchableOpacity>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    codeNote: { ...text.note, paddingHorizontal: 16, paddingTop: 8 },
    code: {
      flexDirection: 'row',
      alignItems: 'center',
      paddingRight: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    codeField: { flex: 1 },
    send: { ...text.body, color: colors.qk_primaryColor },
    waiting: { color: colors.qk_tertiaryInfoColor },
    shops: { marginTop: 10, backgroundColor: colors.qk_secondaryBackgroundColor },
    shopsHead: { height: 44, flexDirection: 'row', alignItems: 'center', marginHorizontal: 16 },
    shopsTitle: { ...text.value, flex: 1 },
    count: { ...text.body, marginRight: 6, color: colors.qk_primaryInfoColor },
    none: { color: colors.qk_quaternaryInfoColor },
  });
}
