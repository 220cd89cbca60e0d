import { observer } from 'mobx-react-lite';
import { DiscountCell } from '../../components/form/DiscountCell';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { RemarkView } from '../../components/form/RemarkView';
import { DatePicker } from '../../components/picker/DatePicker';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { shopNow } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import { fieldHint } from '../../core/texts/punctuation';
import { OpeningBalanceCell } from '../OpeningBalanceCell';
import type { CustomerEditStore } from './CustomerEditStore';
import type { FormItem } from './editorItems';

interface Props {
  store: CustomerEditStore;
  item: FormItem;
  onChoose: (item: FormItem) => void;
  onType: (item: FormItem, text: string) => void;
}

/** One row of the form, as its kind of value asks for. */
export const CustomerEditRow = observer(function CustomerEditRow(props: Props) {
  const { store, item, onChoose, onType } = props;
  const { key, valueType, enableEdit } = item;
  const title = t(item.title);
  const value = store.propsData.get(key)?.showVal ?? '';

  switch (valueType) {
    case 'switch':
      return (
        <FormSwitchCell
          title={title}
          value={Number(store.propsData.get(key)?.serVal) === 1}
          onValueChange={(isOn) => {
            withLoading(() => store.switchMember(item, isOn)).catch(showError);
          }}
        />
      );
    case 'date':
      return (
        <DatePicker
          containLunar
          startsLunar={key === 'birthMd'}
          value={store.birthDate}
          maxDate={shopNow()}
          onOk={(date, lunar) => store.updateBirthday(date, lunar)}
        >
          <FormEditorCell title={title} value={value} placeholder={t('pleaseSelect')} />
        </DatePicker>
      );
    case 'actionsheet':
    case 'customer':
      return (
        <FormEditorCell
          title={title}
          value={value}
          placeholder={t('pleaseSelect')}
          readOnly={!enableEdit}
          onPress={enableEdit ? () => onChoose(item) : undefined}
        />
      );
    case 'remark':
      return (
        <RemarkView
          value={value}
          maxLength={item.maxLength}
          onChangeText={(text) => store.typeField(item, text)}
        />
      );
  }
  if (key === 'balance' || key === 'openingMoney') {
    return (
      <OpeningBalanceCell
        title={title}
        value={String(value)}
        placeholder={fieldHint(title)}
        onValueChange={(text) => onType(item, text)}
        fault={store.faultOf(item)}
      />
    );
  }
  const Cell = key === 'discount' ? DiscountCell : FormEditorCell;
  return (
    <Cell
      title={title}
      value={value}
      type={valueType}
      required={item.isRequire}
      maxLength={item.maxLength}
      negativeEnable={false}
      hintMessage={item.hintMessage}
      readOnly={!enableEdit}
      placeholder={fieldHint(title)}
      onValueChangeCheck={(text) => {
        if (key === 'userName' || key === 'mobile') store.watch(item, text);
        return undefined;
      }}
      onValueChange={(text) => onType(item, text)}
      fault={store.faultOf(item)}
    />
  );
});
