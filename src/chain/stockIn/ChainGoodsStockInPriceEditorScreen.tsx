import { observer } from 'mobx-react-lite';
import { useEffect, useMemo, useRef } from 'react';
import { endEditing } from '../../components/form/endEditing';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormFooter } from '../../components/form/FormFooter';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import { BottomSheetPage } from '../../goods/batchAdd/BottomSheetPage';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ChainGoodsStockInPriceStore, type SalePriceType } from './ChainGoodsStockInPriceStore';
import type { ChainSupplier } from './DistributionBill';

type Prices = Record<string, number | undefined>;

export interface PriceEditorParams {
  injectData?: Prices;
  provider?: ChainSupplier;
  purPrice?: number;
  onConfirm: (prices: Prices) => void;
}

interface Props extends ScreenProps<PriceEditorParams> {
  duoSalePriceList: readonly SalePriceType[];
  duoPriceListSignature: string;
}

/** For how much one style of a distribution bill will be sold. */
export const ChainGoodsStockInPriceEditorScreen = observer(
  function ChainGoodsStockInPriceEditorScreen(props: Props) {
    const { navigation, route, duoSalePriceList, duoPriceListSignature } = props;
    const { injectData, provider, purPrice, onConfirm } = route.params;
    /** What was typed stays when the price types change. */
    const typed = useRef<ChainGoodsStockInPriceStore>(undefined);
    // biome-ignore lint/correctness/useExhaustiveDependencies: the signature says when the list is another one
    const store = useMemo(() => {
      const data = { ...injectData, ...typed.current?.result };
      typed.current = new ChainGoodsStockInPriceStore(data, duoSalePriceList, provider);
      return typed.current;
    }, [duoPriceListSignature]);

    useEffect(() => void store.initialPriceType(), [store]);

    const isConfirmed = useRef(false);
    useUnsavedWork({
      navigation,
      route,
      hasChanges: () =>
        !isConfirmed.current &&
        store.dataSource.some(({ key, price }) => price !== injectData?.[key]),
    });

    async function confirm() {
      await endEditing();
      isConfirmed.current = true;
      onConfirm(store.result);
      navigation.goBack();
    }

    const seesCosts = PermissionSvc.hasGeneralPermission(Generals.purprice);
    return (
      <BottomSheetPage
        title={t('editPrice')}
        navigation={navigation}
        button={<FormFooter text={t('confirm')} onClick={confirm} />}
      >
        {seesCosts && purPrice !== undefined ? (
          <FormEditorCell title={t('purchasePrice')} value={moneyText(purPrice)} readOnly />
        ) : null}
        {store.dataSource.map((entry) => (
          <FormEditorCell
            key={entry.key}
            type="num"
            title={entry.title}
            placeholder={t('pleaseInput')}
            value={entry.price}
            onValueChangeCheck={(text) =>
              text && !(NumberUtl.isNumber(text) && Number(text) >= 0) ? t('naturalNumber') : null
            }
            onValueChange={(text) => store.setPrice(entry, text ? Number(text) : undefined)}
          />
        ))}
      </BottomSheetPage>
    );
  },
);
