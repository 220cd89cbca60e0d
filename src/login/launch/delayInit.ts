/*
 * Sets up online payment and crash reporting, and passes log messages on to the crash reporter as
 * breadcrumbs. A module flag makes repeated calls do nothing.
 */
import { AppConfig, IS_INTERNAL_VERSION } from '../../core/AppConfig';
import { AppLogger } from '../../core/usage/AppLogger';
import { crashReport } from '../../platform/crashReport';

let isStarted = false;

/** Starts what may only run once the user has accepted the privacy policy. */
export function delayInit() {
  if (isStarted) return;
  isStarted = true;
  // Not awaited: crash reporting starts without waiting for payment, whose failure is only logged.
  import('../../bill/payment/OnlinePaySvc')
    .then(({ OnlinePaySvc }) => OnlinePaySvc.config())
    .catch((error) => kzlog(`在线支付配置失败:${error.message}`));
  crashReport.start({
    dsn: AppConfig.crashReportDsn,
    environment: IS_INTERNAL_VERSION ? 'test' : 'prod',
    maxBreadcrumbs: 30,
  });
  AppLogger.setLogInterceptor((message) => {
    crashReport.addBreadcrumb({ category: 'kzlog', message, level: 'info' });
  });
}
