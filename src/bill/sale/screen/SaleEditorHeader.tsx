import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { DebouncedTouchable } from '../../../components/form/DebouncedTouchable';
import { IconFont } from '../../../components/icons/IconFont';
import { useTheme } from '../../../components/theme/ThemeKit';
import { BusinessParamKeys } from '../../../core/parameters/BusinessParamKeys';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { RailCell } from '../../../duo/RailCell';
import { inShop } from '../../../staff/shops/inShop';
import { BillEditorHeader } from '../../editorPage/BillEditorHeader';
import { editorTitle } from '../../editorPage/editorTitle';
import { SuspendButton } from '../../pending/SuspendButton';
import type { SaleEditorStore } from '../SaleEditorStore';
import { addGoodsByImage } from './addGoodsByImage';
import type { SaleEditorSession } from './SaleEditorSession';
import { suspendBill } from './suspendBill';

interface Props {
  editor: SaleEditorSession;
}

function titleOf({ isOrder, hasReturns }: SaleEditorStore) {
  if (isOrder) return t('saleOrderTitle');
  return t(hasReturns ? 'returnOrExchange' : 'saleTitle');
}

/** The head of a sale's editor, with what else can be done with the bill. */
export const SaleEditorHeader = observer(function SaleEditorHeader(
  props: Props & { onBack: () => void },
) {
  const { editor, onBack } = props;
  const { store, navigation, routeKey } = editor;
  return (
    <BillEditorHeader
      navigation={navigation}
      duoRail={!store.isOrder && store.type !== 'edit'}
      duoOwnerId={routeKey}
      navigationTitleItem={editorTitle(store, inShop(titleOf(store)))}
      enableBackToHome="ask"
      onLeftClickHandler={onBack}
      renderDuoNavigationRightItem={({ placement }) => (
        <HeaderButtons editor={editor} isInRail={placement === 'rail'} />
      )}
    />
  );
});

const HeaderButtons = observer(function HeaderButtons(props: Props & { isInRail: boolean }) {
  const { editor, isInRail } = props;
  const { store, navigation } = editor;
  const { colors } = useTheme();
  const { businessParams } = stores.commonStore;
  const findsByPhoto = businessParams[BusinessParamKeys.rofa_enable_image_search_spu] === '1';
  const findByPhoto = () => addGoodsByImage(editor);
  const photoButton = isInRail ? (
    <RailCell icon="ic_photo" title={t('findByPhoto')} onPress={findByPhoto} />
  ) : (
    <DebouncedTouchable
      style={styles.button}
      accessibilityRole="button"
      accessibilityLabel={t('findByPhoto')}
      onPress={findByPhoto}
    >
      <IconFont name="ic_photo" size={24} color={colors.qk_depthBgInfoColor} />
    </DebouncedTouchable>
  );
  return (
    <View style={!isInRail && styles.buttons}>
      {findsByPhoto ? photoButton : null}
      {store.type !== 'edit' && !store.isOrder ? (
        <SuspendButton
          store={store}
          navigation={navigation}
          isInRail={isInRail}
          onSuspend={() => suspendBill(editor)}
        />
      ) : null}
    </View>
  );
});

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', alignItems: 'center' },
  button: { height: 44, paddingHorizontal: 12, justifyContent: 'center' },
});
