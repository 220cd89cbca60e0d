import { useNavigation } from '@react-navigation/native';
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { SecondaryButton } from '../../components/form/SecondaryButton';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { FLOATING_ROOM } from '../../components/list/floatingRoom';
import { PromptInputDialog } from '../../components/popup/PromptInputDialog';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { Sticker } from '../Sticker';
import { StickerSvc } from '../StickerSvc';
import { PasterQrModal } from './PasterQrModal';

function rename({ code, name }: Sticker) {
  PromptInputDialog.show({
    title: t('stickerRename'),
    defaultText: name,
    maxLength: 50,
    findFault: (text) => (text.trim() ? undefined : t('stickerTitleMissing')),
    noDismissWhenCheckFail: true,
    onConfirm: (text) => StickerSvc.rename(code, { name: text.trim() }),
  });
}

/** A sticker in the list: where it lies, and what can be done with it. */
export const PasterCell = observer(function PasterCell({ item }: { item: Sticker }) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const navigation = useNavigation<ScreenProps['navigation']>();
  const { code, name, shopName, subTitle } = item;
  return (
    <View style={styles.card}>
      <Touchable
        style={styles.line}
        hitSlop={8}
        accessibilityRole="button"
        accessibilityLabel={t('stickerRename')}
        onPress={() => rename(item)}
      >
        <Text style={styles.title} numberOfLines={1}>
          {name}
        </Text>
        <IconFont name="ui_edit" size={16} color={colors.qk_tertiaryInfoColor} />
      </Touchable>
      <Text style={styles.shop} numberOfLines={1}>
        {shopName}
      </Text>
      <Text style={styles.note} numberOfLines={1}>
        {subTitle || code}
      </Text>
      <View style={styles.buttons}>
        <SecondaryButton
          isSmall
          text={t('stickerQrCode')}
          onPress={() => PasterQrModal.show({ code, shopName })}
        />
        <SecondaryButton
          isSmall
          text={t('stickerFigures')}
          onPress={() => navigation.navigate('PasterStatisticsScreen', { code })}
        />
        <SecondaryButton
          isSmall
          text={t('setUp')}
          onPress={() => navigation.navigate('PasterDetailScreen', { code })}
        />
      </View>
    </View>
  );
});

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      marginHorizontal: 12,
      padding: 14,
      borderRadius: 10,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    line: { flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start', gap: 8 },
    title: { ...text.value, fontWeight: '500', flexShrink: 1 },
    shop: { ...text.note, marginTop: 6 },
    note: { ...text.body, marginTop: 16 },
    buttons: {
      flexDirection: 'row',
      gap: 10,
      marginTop: 14,
      marginRight: FLOATING_ROOM - 26,
    },
  });
}
