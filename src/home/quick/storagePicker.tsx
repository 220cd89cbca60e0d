import { useContext } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { Touchable } from '../../components/form/Touchable';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import type { ShownStep } from '../../components/guide/newbie/newbieTaskSteps';
import { IconFont } from '../../components/icons/IconFont';
import type { IconName } from '../../components/icons/IconFontSet';
import { PopupContext } from '../../components/popup/ModalContainer';
import { PopupHost } from '../../components/popup/PopupHost';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/Features';
import { type TextKey, t } from '../../core/i18n';
import { PermissionSvc } from '../../core/PermissionSvc';
import { hasRoute } from '../../navigation/routeRegistry';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { scanToStorage } from '../search/functions/scanToStorage';

interface Way {
  icon: IconName;
  title: TextKey;
  note: TextKey;
  right: string;
  /** Without it the way isn't there. */
  page: string;
  isRecommended?: boolean;
  taskStepKey?: ShownStep;
  open: () => unknown;
}

interface Props {
  navigation: ScreenProps['navigation'];
  /** Opens an empty purchase. */
  byHand: () => void;
}

const { purchase } = Features;

const waysOf = ({ navigation, byHand }: Props): Way[] => [
  {
    ...{ icon: 'ic_scan', title: 'storeByScan', note: 'newbieTaskSubtitle_usePurScan' },
    ...{ right: purchase.storage, page: 'ScanStorageScreen', isRecommended: true },
    open: () => scanToStorage(navigation),
  },
  {
    ...{ icon: 'ic_photo', title: 'storeByPhoto', note: 'newbieTaskSubtitle_useImageScan' },
    ...{ right: purchase.storage, page: 'RecognitionStorageScreen' },
    open: () => navigation.navigate('RecognitionStorageScreen'),
  },
  {
    ...{ icon: 'ui_edit', title: 'storeByHand', note: 'storeByHandNote' },
    ...{ right: purchase.add, page: 'PurchaseBillEditor', open: byHand },
    taskStepKey: 'createPurBackBillSelNew',
  },
];

function Content({ ways }: { ways: Way[] }) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  return (
    <View style={styles.box}>
      <View style={styles.head}>
        <Text role="heading" style={styles.title}>
          {t('howToStore')}
        </Text>
        <Touchable role="button" aria-label={t('close')} hitSlop={12} onPress={() => popup.close()}>
          <IconFont name="ic_close" size={18} color={colors.qk_tertiaryInfoColor} />
        </Touchable>
      </View>
      {ways.map(({ icon, title, note, isRecommended, taskStepKey, open }) => (
        <NewbieTaskWrapper key={title} taskStepKey={taskStepKey}>
          <DebouncedTouchable
            accessibilityRole="button"
            accessibilityLabel={t(title)}
            style={[styles.way, isRecommended && styles.recommended]}
            onPress={() => popup.close().then(open)}
          >
            <IconFont name={icon} size={24} color={colors.qk_primaryColor} />
            <View style={styles.words}>
              <View style={styles.nameLine}>
                <Text style={styles.name}>{t(title)}</Text>
                {isRecommended ? <Text style={styles.mark}>{t('recommended')}</Text> : null}
              </View>
              <Text style={styles.note}>{t(note)}</Text>
            </View>
          </DebouncedTouchable>
        </NewbieTaskWrapper>
      ))}
    </View>
  );
}

/** Offers the ways to put goods into stock; with a single one there is nothing to choose. */
export const storagePicker = {
  show(props: Props) {
    const ways = waysOf(props).filter(
      ({ right, page }) => hasRoute(page) && PermissionSvc.hasPermission(right),
    );
    if (ways.length > 1) PopupHost.show(<Content ways={ways} />, { maskClosable: true });
    else if (ways.length) ways[0].open();
    else PermissionSvc.hasPermissionAndShowMessage(purchase.add);
  },
};

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    box: {
      width: 320,
      gap: 12,
      padding: 20,
      borderRadius: 16,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
    title: text.heading,
    way: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      padding: 14,
      borderRadius: 12,
      borderWidth: 1,
      borderColor: colors.qk_popBorderColor,
    },
    recommended: { borderColor: colors.qk_primaryColor },
    words: { flex: 1, gap: 4 },
    nameLine: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    name: text.name,
    mark: {
      ...text.caption,
      paddingHorizontal: 6,
      borderRadius: 4,
      overflow: 'hidden',
      color: colors.qk_primaryColor,
      backgroundColor: colors.qk_tertiarNoticeBackgroundColor,
    },
    note: text.note,
  });
}
