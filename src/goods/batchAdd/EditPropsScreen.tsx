/*
 * Lists the shown properties as rows of a sheet, either for one goods or, without an ID, for the
 * whole batch. Each row shows the goods' own value and falls back on the common one. Properties
 * from a dictionary open a chooser whose result takeChoice brings to the store; the others are
 * typed here and go there through one function, which also handles clearing.
 */
import { observer } from 'mobx-react-lite';
import { DiscountCell } from '../../components/form/DiscountCell';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { discountFrom } from '../../core/numbers/discount';
import { t } from '../../core/texts/i18n';
import { partFault } from '../../core/texts/writtenDiscount';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { areSaleDays } from '../saleDays';
import type { BatchAddGoodsStore } from './BatchAddGoodsStore';
import { BottomSheetPage } from './BottomSheetPage';
import { dictProps, shownProps } from './batchAddProps';
import { chooseProperty } from './chooseProperty';
import { takeChoice } from './takeChoice';

interface Params {
  store: BatchAddGoodsStore;
  /** Without it the properties are those of all goods. */
  uniqueID?: string;
}

/** The properties of one new goods, or of all that have none of their own. */
export const EditPropsScreen = observer(function EditPropsScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { store, uniqueID } = route.params;
  // Without an ID this is the common map itself, so the fallback further down finds the same entry
  // again.
  const own = uniqueID ? store.goodsItems.get(uniqueID) : store.commonProps;

  // A cleared field removes the entry and doesn't store an empty one. For one goods the common
  // value then shows through again.
  function type(propKey: string, text: string) {
    if (!text) {
      store.delProps(propKey, uniqueID);
      return;
    }
    // Only the discount differs in what is stored and what is shown: its value is converted from
    // the typed percentage, while showValue keeps the text as it was typed.
    const value = propKey === 'discount' ? discountFrom('percent', text) : text;
    store.setProps(propKey, { propKey, value, showValue: text, uniqueID }, false);
  }

  return (
    <BottomSheetPage
      title={t(uniqueID ? 'Edit attributes' : 'commonAttributes')}
      navigation={navigation}
    >
      {shownProps().map(({ key, title }) => {
        // The fallback goes by the whole entry: a goods with an entry of its own keeps it even
        // when its shown text is empty.
        const value = (own?.get(key) ?? store.commonProps.get(key))?.showValue;
        // These values are picked and not typed, so the row has a press handler and no check.
        if (dictProps.includes(key)) {
          return (
            <FormEditorCell
              key={key}
              title={t(title)}
              placeholder={t('notSet')}
              value={value}
              onPress={() =>
                chooseProperty({
                  navigation,
                  key,
                  title: t(title),
                  onChoose: takeChoice(store, key, uniqueID),
                })
              }
            />
          );
        }
        // The remark is the one typed property that takes free text; the rest get the number type.
        const isNumber = key !== 'rem';
        const Cell = key === 'discount' ? DiscountCell : FormEditorCell;
        return (
          <Cell
            key={key}
            type={isNumber ? 'num' : undefined}
            title={t(title)}
            placeholder={t('pleaseInput')}
            valSubfix={key === 'saleCycle' ? t('dayUnit') : undefined}
            value={value}
            onValueChangeCheck={(text) => {
              // A returned text refuses the input. The sale cycle is tested as a number of days,
              // the discount by its own rule, and the other properties pass.
              if (key === 'saleCycle' && !areSaleDays(Number(text))) return t('inputSaleDays');
              return key === 'discount' ? partFault(text) : undefined;
            }}
            onValueChange={(text) => type(key, text)}
          />
        );
      })}
    </BottomSheetPage>
  );
});
