import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormRadioCell } from '../../components/form/FormRadioCell';
import { t } from '../../core/texts/i18n';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ChoiceRows } from '../ChoiceRows';
import { SettingPage } from '../SettingPage';
import { saveSetting } from '../saveSetting';
import { CouponUsageSettingsStore, LimitType } from './CouponUsageSettingsStore';

export const CouponUsageSettingsScreen = observer(function CouponUsageSettingsScreen({
  navigation,
  route,
}: ScreenProps) {
  const [store] = useState(() => new CouponUsageSettingsStore());
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });

  async function save() {
    if (await saveSetting(store.onSubmit)) navigation.goBack();
  }

  return (
    <SettingPage title={t('couponUsageLimit')} source={store} onSave={save} onBack={leave}>
      {() => (
        <>
          <FormRadioCell
            textBack
            title={t('couponUsageCount')}
            selectedItem={store.config.flag ? 1 : 0}
            options={[
              { key: 0, title: t('No restrictions') },
              { key: 1, title: t('limit') },
            ]}
            onValueChanged={(flag) => store.switchLimit(flag === 1)}
          />
          {store.config.flag ? (
            <>
              <ChoiceRows
                title={t('limitedFor')}
                value={store.config.limitType}
                options={[
                  { key: LimitType.NumOrdersLimit, title: t('limitPerBill') },
                  {
                    key: LimitType.NumItemsLimit,
                    title: t('limitPerItem'),
                    note: t('limitPerItemNote'),
                  },
                ]}
                onChange={store.handleLimitTypeChange}
              />
              <FormEditorCell
                key={store.config.limitType}
                required
                onlyInteger
                type="num"
                title={t('mostCoupons')}
                placeholder={t('inputNum')}
                value={store.num || ''}
                onValueChange={store.onUpdateCouponNum}
              />
            </>
          ) : null}
        </>
      )}
    </SettingPage>
  );
});
