import { observer } from 'mobx-react-lite';
import { Text } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { TickedBar } from '../../components/list/TickedBar';
import type { TickedRows } from '../../components/list/TickedSheet';
import { Toast } from '../../components/popup/Toast';
import { useTheme } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { editorRights } from '../editor/goodsRights';
import type { GoodsRow } from '../GoodsRow';
import type { GoodsListStore } from './GoodsListStore';

interface Props {
  store: GoodsListStore;
  navigation: ScreenProps['navigation'];
  renderItem: TickedRows<GoodsRow>['renderItem'];
}

/** What can be done to the ticked goods of the list. */
export const PickingBar = observer(function PickingBar(props: Props) {
  const { store, navigation, renderItem } = props;
  const { ticked, dataSource } = store;

  function describe() {
    if (!ticked.size) return Toast.show(t('pleaseSelect'));
    if (!editorRights.some(PermissionSvc.hasPermission)) {
      return Toast.show(PermissionSvc.DEFAULT_NO_PERMISSION_MESSAGE);
    }
    navigation.navigate('AiGoodsDescriptionScreen', { spuIds: ticked.keys.join() });
  }

  return (
    <TickedBar
      ticked={ticked}
      rows={dataSource}
      list={store}
      action={t('aiDescription')}
      onPress={describe}
      renderItem={renderItem}
    >
      <Touchable hitSlop={10} accessibilityRole="button" onPress={() => store.setChoiceMode(false)}>
        <Text style={texts(useTheme()).body}>{t('cancel')}</Text>
      </Touchable>
    </TickedBar>
  );
});
