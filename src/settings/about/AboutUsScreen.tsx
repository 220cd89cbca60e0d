import { observer } from 'mobx-react-lite';
import { Fragment, useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { CircleLogoIcon } from '../../components/icons/CircleLogoIcon';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { documents } from '../../login/documents';
import { TextLink } from '../../login/page/TextLink';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { appVersion } from '../../platform/appVersion';
import { phone } from '../../platform/phone';
import { AboutUsStore } from './AboutUsStore';

const callCompany = (telephone: string) =>
  phone.call(telephone).catch(() => Toast.show(t('callNotSupportedYet')));

/** Which version runs here, and who made it. */
export const AboutUsScreen = observer(function AboutUsScreen({ navigation }: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new AboutUsStore());
  useEffect(() => {
    store.getCodePushData();
    store.getCompanyInfo().catch(showError);
  }, [store]);

  const openPage = (url: string) => navigation.navigate('WebScreen', { url });
  const { name = '', telephone = '', address = '', caseNumber = '' } = store.data.data ?? {};
  const rows = [
    { title: t('companyName'), value: name },
    { title: t('companyTelephone'), value: telephone, open: () => callCompany(telephone) },
    { title: t('companyAddress'), value: address },
    { title: t('privacyPolicyTitle'), open: () => openPage(documents.privacyPolicy) },
    { title: t('openSourceLicences'), open: () => navigation.navigate('LicencesScreen') },
  ].filter(({ value }) => value !== '');

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('aboutUs')} />
      <DuoContentSafeAreaView>
        <ScrollView style={styles.fill}>
          <CircleLogoIcon style={styles.logo} />
          <Text style={styles.line}>Quillo</Text>
          <Text style={styles.line}>
            {[`V${appVersion}`, store.codePushLabel].filter(Boolean).join(' ')}
          </Text>
          <View style={styles.rows}>
            {rows.map(({ title, value, open }, index) => (
              <Fragment key={title}>
                {index ? <SeparatorLine /> : null}
                <ListViewTextArrowCell
                  title={title}
                  value={value}
                  arrowHidden={!open}
                  tapHandler={open}
                />
              </Fragment>
            ))}
          </View>
        </ScrollView>
        <View style={styles.foot}>
          <TextLink
            text={t('serviceAgreementTitle')}
            onPress={() => openPage(documents.serviceAgreement)}
          />
          <Text style={styles.caseNumber}>{caseNumber}</Text>
        </View>
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    fill: { flex: 1 },
    logo: { width: 80, height: 80, marginTop: 44, marginBottom: 12, alignSelf: 'center' },
    line: { ...text.body, marginTop: 4, textAlign: 'center' },
    rows: { marginTop: 28 },
    foot: { alignItems: 'center', paddingTop: 12, paddingBottom: 20 },
    caseNumber: { ...text.caption, marginTop: 6, color: colors.qk_secondaryInfoColor },
  });
}
