import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/i18n';
import { PermissionSvc } from '../../core/PermissionSvc';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { editorRights } from '../editor/goodsRights';
import type { GoodsListStore } from './GoodsListStore';

interface Props {
  store: GoodsListStore;
  navigation: ScreenProps['navigation'];
}

/** What can be done to the ticked goods of the list. */
export const PickingBar = observer(function PickingBar({ store, navigation }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { isSelectedAll, totalSelected } = store;

  function describe() {
    if (!totalSelected) return Toast.show(t('pleaseSelect'));
    if (!editorRights.some(PermissionSvc.hasPermission)) {
      return Toast.show(PermissionSvc.DEFAULT_NO_PERMISSION_MESSAGE);
    }
    const spuIds = [...store.selectedGoodsMap.keys()].join();
    navigation.navigate('AiGoodsDescriptionScreen', { spuIds });
  }

  return (
    <View style={styles.bar}>
      <Touchable
        hitSlop={10}
        style={styles.all}
        accessibilityRole="checkbox"
        aria-checked={isSelectedAll}
        onPress={() => store.selectAllToggle()}
      >
        <IconFont
          name={isSelectedAll ? 'ic_checkbox_sel' : 'ic_checkbox_nor'}
          size={20}
          color={isSelectedAll ? '#FF584D' : '#C8C8C8'}
        />
        <Text style={styles.text}>{t('selectAll')}</Text>
      </Touchable>
      <Text style={styles.text}>{`${t('selected')}: ${totalSelected}`}</Text>
      <Touchable
        hitSlop={10}
        style={styles.cancel}
        accessibilityRole="button"
        onPress={() => store.setChoiceMode(false)}
      >
        <Text style={styles.text}>{t('cancel')}</Text>
      </Touchable>
      <ConfirmButton style={styles.button} text={t('aiDescription')} onClick={describe} />
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    bar: {
      minHeight: 56,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 14,
      paddingHorizontal: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    all: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    text: { ...texts(theme).body, color: colors.qk_primaryInfoColor },
    cancel: { marginLeft: 'auto' },
    button: { height: 40, paddingHorizontal: 16, borderRadius: 20 },
  });
}
