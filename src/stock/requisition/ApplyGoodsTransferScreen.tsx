import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, type TextStyle, View } from 'react-native';
import { TotalBottomView } from '../../bill/footer/TotalBottomView';
import { endEditing } from '../../components/form/endEditing';
import { FormScroll } from '../../components/form/FormScroll';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { Touchable } from '../../components/form/Touchable';
import { known } from '../../components/list/ListBaseStore';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { loadInBackground } from '../../core/loading/loadAgain';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ApplyGoodsTransferStore, type TransferSection } from './ApplyGoodsTransferStore';
import { AskedStyle } from './AskedStyle';
import { ApplySuccessType } from './applySuccess';
import type { Answered } from './demand';
import { SKUNumEditBar } from './SKUNumEditBar';

interface Params {
  data: Answered;
  isMoveGoods?: boolean;
  chainUnitId?: number;
}

/** Says how much is sent for a requisition. */
export const ApplyGoodsTransferScreen = observer(function ApplyGoodsTransferScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const [store] = useState(() => {
    const { data, isMoveGoods, chainUnitId } = route.params;
    return new ApplyGoodsTransferStore(data, isMoveGoods, chainUnitId);
  });
  const [first] = useState(() => JSON.stringify([...store.deliverInv]));
  const [isDone, setDone] = useState(false);
  const leave = useUnsavedWork({
    navigation,
    route,
    hasChanges: () => !isDone && JSON.stringify([...store.deliverInv]) !== first,
  });

  useEffect(() => {
    loadInBackground(() => store.loadInv());
  }, [store]);

  async function commit() {
    endEditing();
    try {
      const confirm = (message: string) => asyncConfirmAlert({ message, showCancelBtn: true });
      if (!(await store.checkMoveNum(confirm))) return;
      const data = await withLoading(() => store.commit());
      setDone(true);
      navigation.navigate('ApplyBillSuccessScreen', { type: ApplySuccessType.Move, data });
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('transposition')}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        <FormScroll>
          <FormSwitchCell
            title={t('chooseSeveralColors')}
            value={store.enableMultiSelectedColor}
            onValueChange={(isOn) => store.setMultiSelectedColor(isOn)}
          />
          {store.sections.map((section) => (
            <StyleSection key={section.tenantSpuId} store={store} section={section} />
          ))}
        </FormScroll>
        <TotalBottomView
          buttonTitle={t('transposition')}
          totalNum={store.totalDeliverNum}
          onPress={commit}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface SectionProps {
  store: ApplyGoodsTransferStore;
  section: TransferSection;
}

const StyleSection = observer(function StyleSection({ store, section }: SectionProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { tenantSpuId, line, totalNum, totalInv, colors, sizes, isOpen } = section;
  const name = String(line.dresName ?? '');
  const controls = (sizeId?: number) => ({
    onValueChange: (step: number) => store.onValueChange(tenantSpuId, step, sizeId),
    onValueChangeTo: (value: number) => store.onValueChangeTo(tenantSpuId, value, sizeId),
    onLongValueChange: (value: number) => store.onLongValueChange(tenantSpuId, value, sizeId),
  });

  return (
    <View style={styles.section}>
      <AskedStyle
        line={line}
        isOpen={isOpen}
        note={`${t('quantityDemanded')} ${totalNum}   ${t('inventory')} ${known(store.invData, totalInv)}`}
        onToggle={() => store.toggleStyle(tenantSpuId)}
      />
      {isOpen && (
        <>
          <View style={styles.colors}>
            {colors.map(({ colorId, name: color, deliverN, isSelected }) => (
              <Touchable
                key={colorId}
                hitSlop={6}
                role="button"
                aria-selected={isSelected}
                aria-pressed={isSelected}
                style={[styles.color, isSelected && styles.chosen]}
                onPress={() => store.selectColor(tenantSpuId, colorId)}
              >
                <Text style={[styles.colorText, isSelected && styles.chosenText]}>
                  {deliverN ? `${color} ${deliverN}` : color}
                </Text>
              </Touchable>
            ))}
          </View>
          <View style={[styles.row, styles.head]}>
            {[stores.commonStore.spec2.name, t('inventory'), t('quantityDemanded')].map((title) => (
              <Text key={title} style={styles.headCell}>
                {title}
              </Text>
            ))}
            <SKUNumEditBar title={name} {...controls()} />
          </View>
          {sizes.map(({ sizeId, name: size, stock, asked, deliver, isMore }) => (
            <View key={sizeId} style={styles.row}>
              <Text style={styles.cell}>{size}</Text>
              <Text style={styles.cell}>{known(store.invData, stock)}</Text>
              <Text style={styles.cell}>{asked}</Text>
              <SKUNumEditBar
                title={`${name} ${size}`}
                value={deliver}
                isMore={isMore}
                {...controls(sizeId)}
              />
            </View>
          ))}
        </>
      )}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const cell: TextStyle = { flex: 1, textAlign: 'center' };
  return StyleSheet.create({
    section: { marginTop: 10, backgroundColor: colors.qk_secondaryBackgroundColor },
    colors: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      gap: 8,
      paddingHorizontal: 16,
      paddingBottom: 10,
    },
    color: {
      minHeight: 32,
      justifyContent: 'center',
      paddingHorizontal: 12,
      borderRadius: 16,
      borderWidth: 1,
      borderColor: colors.qk_primaryBorderColor,
    },
    chosen: { borderColor: colors.qk_primaryColor },
    colorText: text.body,
    chosenText: { color: colors.qk_primaryColor },
    row: {
      minHeight: 48,
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 12,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
    },
    head: { backgroundColor: colors.qk_primaryBackgroundColor },
    headCell: { ...text.caption, ...cell },
    cell: { ...text.body, ...cell, color: colors.qk_primaryInfoColor },
  });
}
