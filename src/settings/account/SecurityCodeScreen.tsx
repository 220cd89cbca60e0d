import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { inShop } from '../../staff/shops/inShop';
import { ParameterStore } from '../ParameterStore';
import { SettingPage } from '../SettingPage';
import { confirmPassword } from './confirmPassword';

const CODE = /^\d{4,8}$/;

/** Sets what the shop's staff must know to give money back. Each shop has its own. */
export const SecurityCodeScreen = observer(function SecurityCodeScreen(props: ScreenProps) {
  const { navigation, route } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new ParameterStore(['rofa_security_code']));
  const [code, setCode] = useState('');
  const isSaved = useRef(false);
  const leave = useUnsavedWork({
    navigation,
    route,
    hasChanges: () => Boolean(code) && !isSaved.current,
  });

  function save() {
    if (!CODE.test(code)) {
      Toast.show(t('securityCodeRule'));
      return;
    }
    confirmPassword(async () => {
      await store.save({ rofa_security_code: code });
      isSaved.current = true;
      Toast.success(t('saveSuccess'));
      navigation.goBack();
    });
  }

  return (
    <SettingPage title={inShop(t('securityCode'))} source={store} onSave={save} onBack={leave}>
      {() => (
        <>
          <FormEditorCell
            readOnly
            title={t('currentState')}
            value={t(store.value('rofa_security_code') ? 'codeIsSet' : 'codeIsNotSet')}
          />
          <FormEditorCell
            secureTextEntry
            keyboardType="number-pad"
            maxLength={8}
            style={{ marginTop: 10 }}
            title={t('newSecurityCode')}
            placeholder={t('securityCodeRule')}
            value={code}
            onValueChange={(typed) => setCode(typed.trim())}
          />
          <Text style={styles.note}>{t('securityCodeNote')}</Text>
        </>
      )}
    </SettingPage>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    note: { ...texts(theme).note, paddingHorizontal: 16, paddingTop: 12 },
  });
}
