import { observer } from 'mobx-react-lite';
import { type ComponentProps, type ReactNode, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { DebouncedTouchable } from '../../../components/form/DebouncedTouchable';
import { IconFont } from '../../../components/icons/IconFont';
import { Popover, type PopoverHandle } from '../../../components/popup/Popover';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { FittingText } from '../../../platform/FittingText';
import { hasGrades } from '../../sale/scoreDeduction';
import type { BillPayingScreenStore } from '../BillPayingScreenStore';
import { isSaleBill } from '../isSaleBill';
import { MoneyCell } from '../MoneyCell';
import { EraseMoneyView } from './EraseMoneyView';
import { ScoreDeductionBaseView } from './ScoreDeductionBaseView';
import { ScoreDeductionView } from './ScoreDeductionView';

interface Props {
  page: BillPayingScreenStore;
  onMore: () => void;
}

/** What changes the amount due. */
export const SalePayTools = observer(function SalePayTools({ page, onMore }: Props) {
  const { bill } = page;
  const styles = withPropsStyles(useTheme(), getStyles);
  const points = isSaleBill(bill) ? bill.scorePayment.scoreDeductionItem : undefined;
  const PointsView = points && hasGrades(points) ? ScoreDeductionView : ScoreDeductionBaseView;
  return (
    <View style={styles.bar}>
      {isSaleBill(bill) && points ? (
        <Tool icon="shoukuan-yue" title={t('score')} staysOpen>
          {(close) => <PointsView store={bill} onClose={close} />}
        </Tool>
      ) : null}
      {page.mayWipeZero ? (
        <Tool icon="jian" title={t('eraseMoney')} staysOpen>
          {(close) => <EraseMoneyView page={page} onClose={close} />}
        </Tool>
      ) : null}
      {page.mayAddCost ? (
        <Tool icon="ic_pay" title={t('otherCost')}>
          {() => (
            <MoneyCell
              title={t('otherCost')}
              value={bill.otherCost}
              onChange={(amount) => page.typeOtherCost(amount)}
              onEnd={() => page.otherCostTyped()}
            />
          )}
        </Tool>
      ) : null}
      <DebouncedTouchable style={styles.tool} accessibilityRole="button" onPress={onMore}>
        <Caption icon="gengduo" title={t('more')} />
      </DebouncedTouchable>
    </View>
  );
});

interface CaptionProps {
  icon: ComponentProps<typeof IconFont>['name'];
  title: string;
}

interface ToolProps extends CaptionProps {
  /** What is typed there would be gone with a tap beside it. */
  staysOpen?: boolean;
  children: (close: () => void) => ReactNode;
}

function Tool({ staysOpen, children, ...caption }: ToolProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const panel = useRef<PopoverHandle>(null);
  return (
    <Popover
      ref={panel}
      style={styles.tool}
      panelStyle={styles.panel}
      maskClosable={!staysOpen}
      renderContent={() => children(() => panel.current?.hide())}
    >
      <Caption {...caption} />
    </Popover>
  );
}

function Caption({ icon, title }: CaptionProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <>
      <IconFont name={icon} size={14} color={colors.qk_secondaryInfoColor} />
      <FittingText numberOfLines={2} style={styles.title}>
        {title}
      </FittingText>
    </>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const line = StyleSheet.hairlineWidth;
  return StyleSheet.create({
    bar: {
      minHeight: 50,
      marginTop: 8,
      flexDirection: 'row',
      borderTopWidth: line,
      borderBottomWidth: line,
      borderColor: colors.qk_primaryBorderColor,
    },
    tool: {
      flex: 1,
      alignItems: 'center',
      justifyContent: 'flex-start',
      gap: 2,
      paddingHorizontal: 2,
      paddingVertical: 6,
    },
    title: {
      ...texts(theme).note,
      alignSelf: 'stretch',
      textAlign: 'center',
      color: colors.qk_primaryInfoColor,
    },
    panel: { width: 355 },
  });
}
