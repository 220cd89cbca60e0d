import { useContext, useState } from 'react';
import { ScrollView, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { HintMark } from '../../components/form/HintMark';
import { BackPress } from '../../components/popup/BackPress';
import { PopupContext } from '../../components/popup/ModalContainer';
import { PopupHost } from '../../components/popup/PopupHost';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { LocalRequireSettingSvc, SettingKeys } from '../../settings/LocalRequireSettingSvc';
import { CheckBox } from './CheckBox';

interface Params {
  shopList: { id: number; name: string }[];
}

interface Props extends Params {
  onCancel: () => void;
  onConfirm: () => void;
}

/** Tells which shops get goods that are being shared. */
export const ShopsWithoutGoodsDialog = {
  show(params: Params, onCancel: () => void, onConfirm: () => void) {
    PopupHost.show(<Dialog {...params} onCancel={onCancel} onConfirm={onConfirm} />, {
      maskClosable: false,
    });
  },
};

function Dialog({ shopList, onCancel, onConfirm }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const width = ScreenScale.useGlobalModalWidth();
  const [isLastTime, setIsLastTime] = useState(false);

  async function close(then: () => void) {
    await popup.close();
    then();
  }

  function confirm() {
    if (isLastTime) LocalRequireSettingSvc.shared().update(SettingKeys.PUBLIC_SHOP_CONFIRM, true);
    onConfirm();
  }

  return (
    <View style={[styles.card, { width }]}>
      <BackPress onBack={() => close(onCancel)} />
      <Text style={styles.title}>{t('shopsWithoutGoods')}</Text>
      <Text style={styles.subtitle}>{t('shopsGetGoods')}</Text>
      <ScrollView style={styles.list}>
        {shopList.map(({ id, name }, index) => (
          <Text key={id} style={[styles.shop, index > 0 && styles.line]}>
            {name}
          </Text>
        ))}
      </ScrollView>
      <View style={styles.notice}>
        <HintMark message={t('stockStaysHere')} />
        <Text style={styles.noticeText}>{t('stockStaysHere')}</Text>
      </View>
      <CheckBox isEditing checked={isLastTime} onChange={setIsLastTime} label={t('askAboutShops')}>
        <Text style={styles.noticeText}>{t('askAboutShops')}</Text>
      </CheckBox>
      <View style={styles.footer}>
        <TouchableOpacity
          style={styles.button}
          accessibilityRole="button"
          onPress={() => close(onCancel)}
        >
          <Text style={styles.cancel}>{t('cancel')}</Text>
        </TouchableOpacity>
        <TouchableOpacity
          style={[styles.button, styles.buttonLine]}
          accessibilityRole="button"
          onPress={() => close(confirm)}
        >
          <Text style={styles.confirm}>{t('save')}</Text>
        </TouchableOpacity>
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const hairline = StyleSheet.hairlineWidth;
  return StyleSheet.create({
    card: {
      paddingTop: 18,
      borderRadius: 12,
      overflow: 'hidden',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: { ...text.heading, textAlign: 'center' },
    subtitle: { ...text.note, marginTop: 6, marginHorizontal: 20, textAlign: 'center' },
    list: {
      flexGrow: 0,
      maxHeight: 240,
      marginTop: 14,
      marginHorizontal: 20,
      borderWidth: hairline,
      borderRadius: 6,
      borderColor: colors.qk_popBorderColor,
    },
    shop: { ...text.value, paddingHorizontal: 12, paddingVertical: 11 },
    line: { borderTopWidth: hairline, borderTopColor: colors.qk_popBorderColor },
    notice: { flexDirection: 'row', alignItems: 'center', gap: 4, margin: 14, marginLeft: 16 },
    noticeText: text.note,
    footer: {
      flexDirection: 'row',
      marginTop: 14,
      borderTopWidth: hairline,
      borderTopColor: colors.qk_popBorderColor,
    },
    button: { flex: 1, height: 48, alignItems: 'center', justifyContent: 'center' },
    buttonLine: { borderLeftWidth: hairline, borderLeftColor: colors.qk_popBorderColor },
    cancel: text.name,
    confirm: { ...text.name, color: colors.qk_primaryColor },
  });
}
