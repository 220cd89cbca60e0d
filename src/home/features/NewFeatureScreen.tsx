import { StyleSheet, Text, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { GradientBackground } from '../../components/guide/GradientBackground';
import { CircleLogoIcon } from '../../components/icons/CircleLogoIcon';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { newFeatures } from '../../core/parameters/newFeatures';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';

/** What an update has brought. */
export function NewFeatureScreen({ navigation }: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <GradientBackground>
      <NavigationHeaderWithRoute navigationTitleItem={t('newInThisVersion')} />
      <DuoContentSafeAreaView style={styles.page}>
        <CircleLogoIcon style={styles.logo} />
        <Text role="heading" style={styles.title}>
          {t('newInThisVersion')}
        </Text>
        <View style={styles.entries}>
          {newFeatures.data.map(({ key, title }) => (
            <ListViewTextArrowCell
              key={key}
              title={t(title)}
              tapHandler={() => navigation.navigate('UseGuideScreen')}
            />
          ))}
        </View>
        <ConfirmButton text={t('startUsing')} onPress={navigation.goBack} />
      </DuoContentSafeAreaView>
    </GradientBackground>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    page: { flex: 1, width: '100%', maxWidth: 520, alignSelf: 'center', gap: 24, padding: 24 },
    logo: { width: 80, height: 80, marginTop: 24, alignSelf: 'center' },
    title: { ...texts(theme).title, textAlign: 'center' },
    entries: { borderRadius: 12, overflow: 'hidden' },
  });
}
