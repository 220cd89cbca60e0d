/** What the server tells the application without a word for its user. */
export const KZMessageType = {
  KZMessageSysParamsUpdate: 'KZMessageSysParamsUpdate',
  KZMessageUploadLogFile: 'KZMessageUploadLogFile',
  KZMessageSyncTableData: 'KZMessageSyncTableData',
  KZMessageAsyncTaskFinish: 'KZMessageAsyncTaskFinish',
  KZMessageRefundRecharge: 'KZMessageRefundRecharge',
  KZMessageEPaymentResult: 'KZMessageEPaymentResult',
  KZMessageLoginInOtherDevice: 'KZMessageLoginInOtherDevice',
  KZMessageQuilloIndexUpdate: 'KZMessageQuilloIndexUpdate',
  KZMessageCheckPlanUpdate: 'KZMessageCheckPlanUpdate',
} as const;

export type KZMessageType = keyof typeof KZMessageType;
