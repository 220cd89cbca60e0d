import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import type { StaffItem } from '../../bill/editor/StaffItem';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormScroll } from '../../components/form/FormScroll';
import { RemarkView } from '../../components/form/RemarkView';
import { DatePicker } from '../../components/picker/DatePicker';
import { DateUtl, shopNow } from '../../core/numbers/DateUtl';
import { RoleParamKeys } from '../../core/parameters/RoleParamKeys';
import { mayChooseOperator } from '../../core/rights/mayChooseOperator';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { GoodsPicturesRow } from '../../goods/editor/images/GoodsPicturesRow';
import { onAddVideo } from '../../goods/editor/images/onAddVideo';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { Account } from '../accountApi';
import type { IncomeEditStore } from './IncomeEditStore';
import { InExpType } from './InExpType';

interface Props extends Pick<ScreenProps, 'navigation'> {
  store: IncomeEditStore;
}

/** The form of an income or an expense. */
export const InExpFragment = observer(function InExpFragment({ store, navigation }: Props) {
  const { enableEdit, inExpType, pictures } = store;
  const { roleParams } = stores.commonStore;
  const isDateFixed = roleParams[RoleParamKeys.PERMIT_MODIFYING_BILL_PRO_DATE] === '0';

  const chooseCategory = () =>
    navigation.navigate('IncomeExpensesTypeScreen', { store, inExpType });

  const chooseAccount = () =>
    navigation.navigate('InExpChooseAccountScreen', {
      isByHand: true,
      selectedHandler: (accountItem: Account) => store.change({ accountItem }),
    });

  const chooseOwner = () =>
    navigation.navigate('StaffSelectionScreen', {
      title: t('titleCompany'),
      selectHandler: ({ id, name }: StaffItem) => store.setOwner({ id: Number(id), name }),
    });

  const choice = (title: string, value: string, placeholder: string, onPress?: () => void) => (
    <FormEditorCell
      title={title}
      value={value}
      placeholder={placeholder}
      readOnly={!enableEdit}
      onPress={enableEdit ? onPress : undefined}
      showSeparator
    />
  );
  const hintType = t(inExpType === InExpType.INCOME ? 'hintIncomeType' : 'hintExpensesType');

  return (
    <FormScroll>
      <View style={styles.group}>
        {enableEdit && !isDateFixed ? (
          <DatePicker
            value={DateUtl.dateFromStr(store.date)}
            maxDate={shopNow()}
            onOk={(day) => store.change({ date: DateUtl.dateStr(day) })}
          >
            <FormEditorCell
              title={t('date')}
              value={DateUtl.dateText(store.date)}
              onPress={() => undefined}
              showSeparator
            />
          </DatePicker>
        ) : (
          <FormEditorCell
            title={t('date')}
            value={DateUtl.dateText(store.date)}
            readOnly
            showSeparator
          />
        )}
        {choice(t('titleType'), store.type, hintType, chooseCategory)}
        {choice(t('titleAccount'), store.account, t('hintChooseAccount'), chooseAccount)}
        {enableEdit ? (
          <FormEditorCell
            title={t('titleAmount')}
            type="num"
            needRound
            isMoney
            value={store.amount || ''}
            placeholder={t('hintInputAmount')}
            onValueChange={(text) => store.change({ amount: Number(text) || 0 })}
          />
        ) : (
          <FormEditorCell title={t('titleAmount')} value={moneyText(store.amount)} readOnly />
        )}
      </View>
      <View style={styles.group}>
        {choice(
          t('titleCompany'),
          store.company,
          t('hintChooseCompany'),
          mayChooseOperator(false) ? chooseOwner : undefined,
        )}
        {store.billNo ? (
          <FormEditorCell title={t('billno')} value={store.billNo} readOnly showSeparator />
        ) : null}
        {enableEdit || pictures.imageOrVideo.length ? (
          <GoodsPicturesRow pictures={pictures} editable={enableEdit} />
        ) : null}
        {enableEdit && !pictures.video ? (
          <FormEditorCell title={t('addVideo')} onPress={() => onAddVideo(pictures)} />
        ) : null}
      </View>
      <View style={styles.group}>
        {enableEdit ? (
          <RemarkView value={store.remark} onChangeText={(remark) => store.change({ remark })} />
        ) : (
          <FormEditorCell title={t('remark')} value={store.remark} readOnly />
        )}
      </View>
    </FormScroll>
  );
});

const styles = StyleSheet.create({ group: { marginTop: 11 } });
