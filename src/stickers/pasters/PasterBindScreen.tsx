import { observer } from 'mobx-react-lite';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { CloseIcon } from '../../components/form/CloseIcon';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { EmptyView } from '../../components/list/EmptyView';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { type TextKey, t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { useBinding } from '../useBinding';

/** Binds a new sticker to a shop. */
export const PasterBindScreen = observer(function PasterBindScreen(
  props: ScreenProps<{ code: string }>,
) {
  const { navigation } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { store, failure, bind, retry, chooseShop, chooseSticker } = useBinding(props, {
    withLoading,
    onBound: (code) => navigation.replace('PasterBindSuccessScreen', { code }),
  });
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('stickerBindTitle')} />
      <DuoContentSafeAreaView>
        {failure ? (
          <EmptyView desc={failure.message} containReload onReloadHandler={retry} />
        ) : (
          <>
            <ScrollView contentContainerStyle={styles.items}>
              <Selection
                title="stickerShop"
                subTitle="stickerShopDesc"
                required
                value={store.shop?.name}
                onPress={chooseShop}
                onClear={() => store.chooseShop()}
              />
              <Selection
                title="stickerCopy"
                subTitle="stickerCopyDesc"
                value={store.copied?.name}
                onPress={chooseSticker}
                onClear={() => store.copy()}
              />
            </ScrollView>
            <View style={styles.foot}>
              <ConfirmButton disabled={!store.shop} text={t('stickerBindTitle')} onClick={bind} />
            </View>
          </>
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface SelectionProps {
  title: TextKey;
  subTitle: TextKey;
  required?: boolean;
  value?: string;
  onPress: () => void;
  onClear: () => void;
}

function Selection({ title, subTitle, required, value, onPress, onClear }: SelectionProps) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  return (
    <View>
      <Text style={styles.title}>
        {t(title)}
        {required ? <Text style={styles.required}> *</Text> : null}
      </Text>
      <Text style={styles.subTitle}>{t(subTitle)}</Text>
      <Touchable style={styles.selector} accessibilityRole="button" onPress={onPress}>
        <Text style={[styles.value, !value && styles.placeholder]} numberOfLines={1}>
          {value ?? t('pleaseSelect')}
        </Text>
        {value ? (
          // No button role: browsers forbid one in another.
          <Touchable hitSlop={8} accessibilityLabel={t('clear')} onPress={onClear}>
            <CloseIcon size={18} />
          </Touchable>
        ) : null}
        <IconFont name="ic_arrow_10" size={10} color={theme.colors.qk_tertiaryInfoColor} />
      </Touchable>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const inMiddle = { width: '100%', maxWidth: 640, alignSelf: 'center' } as const;
  return StyleSheet.create({
    items: { ...inMiddle, gap: 32, padding: 20 },
    title: { ...text.figure, fontWeight: 'bold' },
    required: { ...text.name, color: colors.qk_redColor },
    subTitle: { ...text.label, marginTop: 8 },
    selector: {
      height: 50,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      marginTop: 14,
      paddingHorizontal: 14,
      borderRadius: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    value: { ...text.value, flex: 1 },
    placeholder: { color: colors.qk_quaternaryInfoColor },
    foot: { ...inMiddle, padding: 16 },
  });
}
