import { observer } from 'mobx-react-lite';
import { StyleSheet } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { showError } from '../../components/popup/showError';
import { useTheme } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import type { GoodsAddStore } from './GoodsAddStore';

/** Shows whole styles as pictures or in rows. */
export const LayoutSwitch = observer(function LayoutSwitch({ store }: { store: GoodsAddStore }) {
  const { colors } = useTheme();
  if (store.goodsSelectionMode !== 'SPU') return null;
  return (
    <Touchable
      style={styles.button}
      accessibilityRole="button"
      accessibilityLabel={t(store.isImageBill ? 'showAsRows' : 'showAsPictures')}
      onPress={() => store.switchLayout().catch(showError)}
    >
      <IconFont name="bill_mode_switch" size={20} color={colors.qk_secondaryInfoColor} />
    </Touchable>
  );
});

const styles = StyleSheet.create({
  button: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
