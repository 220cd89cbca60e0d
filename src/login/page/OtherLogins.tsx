import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { faceIDStoreInstance } from '../biometric/FaceIDStore';
import type { LoginFlow } from '../LoginFlow';
import { type LoginOption, LoginTypes } from '../LoginTypes';
import { getOtherLoginGap } from './getOtherLoginGap';
import { LoginIcon } from './LoginIcon';

interface Props {
  flow: LoginFlow;
  /** Offered in place of face and fingerprint, on their own screen. */
  onAccount?: () => void;
}

/** The other ways to log in that this device has, and what helps when none works. */
export const OtherLogins = observer(function OtherLogins({ flow, onAccount }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [width, setWidth] = useState(0);
  const { isSupportFaceID, isSupportFingerprint } = faceIDStoreInstance;

  useEffect(() => {
    faceIDStoreInstance.getSysFaceIDState().catch(() => undefined);
  }, []);

  const options: LoginOption[] = [];
  if (onAccount) options.push(LoginTypes.ACCOUNT);
  else if (isSupportFaceID) options.push(LoginTypes.FACE_ID);
  else if (isSupportFingerprint) options.push(LoginTypes.FINGER);
  if (flow.store.isShowOneKeyLogin) options.push(LoginTypes.DEVICE);

  return (
    <View onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}>
      {options.length > 0 && (
        <>
          <View style={styles.heading}>
            <View style={styles.line} />
            <Text style={styles.caption}>{t('otherLogins')}</Text>
            <View style={styles.line} />
          </View>
          <View style={[styles.icons, { columnGap: getOtherLoginGap(width) }]}>
            {options.map(({ id, title, icon }) => (
              <DebouncedTouchable
                key={id}
                accessibilityRole="button"
                style={styles.option}
                onPress={() => (id === 'account' ? onAccount?.() : flow.handleLoginOptionPress(id))}
              >
                <LoginIcon config={icon} />
                <Text style={styles.label}>{t(title)}</Text>
              </DebouncedTouchable>
            ))}
          </View>
        </>
      )}
      <DebouncedTouchable
        accessibilityRole="button"
        style={styles.log}
        onPress={() => flow.onUploadLog()}
      >
        <Text style={styles.logText}>{t('loginTroubleUploadLog')}</Text>
      </DebouncedTouchable>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    heading: { flexDirection: 'row', alignItems: 'center', gap: 12 },
    line: {
      flex: 1,
      height: StyleSheet.hairlineWidth,
      backgroundColor: colors.qk_primaryBorderColor,
    },
    caption: text.note,
    icons: { flexDirection: 'row', justifyContent: 'center', marginTop: 18 },
    option: { width: 84, alignItems: 'center', gap: 8 },
    label: { ...text.caption, textAlign: 'center', color: colors.qk_secondaryInfoColor },
    log: { alignSelf: 'center', marginTop: 20, paddingVertical: 6 },
    logText: text.note,
  });
}
