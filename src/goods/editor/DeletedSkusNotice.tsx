import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { captioned } from '../../core/texts/punctuation';
import type { GoodsEditStore } from './GoodsEditStore';
import { specsTitle } from './specsTitle';

/** Colours and sizes that the style no longer has, though some of it is left. */
export const DeletedSkusNotice = observer(function DeletedSkusNotice(props: {
  store: GoodsEditStore;
}) {
  const { store } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { spec1, spec2 } = stores.commonStore;
  if (!store.deleteSkus.length) return null;
  const specs = store.isClothesIndustry ? specsTitle() : t('spec');
  const restore = () => withLoading(store.restoreDeletedSkus).catch(showError);
  return (
    <View style={styles.box}>
      <Text style={styles.text}>{t('removedWithStock', { specs })}</Text>
      {store.deleteSkus.map(({ colorId, sizeId, colorIdName, sizeIdName, stockNum }) => (
        <Text key={`${colorId}_${sizeId}`} style={styles.text}>
          {captioned(spec1.name, colorIdName, ':')} {captioned(spec2.name, sizeIdName, ':')}{' '}
          {captioned(t('inventory'), stockNum, ':')}
        </Text>
      ))}
      {store.type === 'edit' ? (
        <TouchableOpacity accessibilityRole="button" onPress={restore}>
          <Text style={styles.link}>{t('restoreRemoved', { specs })}</Text>
        </TouchableOpacity>
      ) : null}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    box: {
      gap: 4,
      paddingHorizontal: 16,
      paddingVertical: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    text: { ...text.note, color: colors.qk_redColor },
    link: { ...text.note, color: colors.qk_primaryColor, textDecorationLine: 'underline' },
  });
}
