/** Signs of the server's own texts that are written in another way where traditional ones are read. */
const SIMPLIFIED =
  '与专业东两个丰临为乐买于亏云亚产仅从价众优会传体余储儿关内册写农冲决准凉减划则创删别办务动励区华单卖占卫历参发变叠台号后启员周唛团围国图圆场处备复头夹奖婴宝实审宽对导将尔属岁岗币带库应废开张当录态总户执扫报拨择挂换据揽携摄数无时暂机杀权条来极枪标档检槛欢欧汇没注润滞满潜点状独现电画盘码确礼离种积称签类约级纸纺线细织经绑绒结给络统继绩续维编网职联艺节范荐获营补衬袜装裤规视计订认议记许设访证评识试话询该详误说请调负败账货购贴费资赠跃转软较辉辑输达过运还这进远连适选递邮采里针钥钱铁铢银铺链销锁错键长门闭问闲间阔韵页项顺须预领频题颜额风饰马验鸟齐龄龙';
const TRADITIONAL =
  '與專業東兩個豐臨為樂買於虧雲亞產僅從價眾優會傳體餘儲兒關內冊寫農衝決準涼減劃則創刪別辦務動勵區華單賣佔衛曆參發變疊臺號後啟員週嘜團圍國圖圓場處備復頭夾獎嬰寶實審寬對導將爾屬歲崗幣帶庫應廢開張當錄態總戶執掃報撥擇掛換據攬攜攝數無時暫機殺權條來極槍標檔檢檻歡歐彙沒註潤滯滿潛點狀獨現電畫盤碼確禮離種積稱簽類約級紙紡線細織經綁絨結給絡統繼績續維編網職聯藝節範薦獲營補襯襪裝褲規視計訂認議記許設訪證評識試話詢該詳誤說請調負敗賬貨購貼費資贈躍轉軟較輝輯輸達過運還這進遠連適選遞郵採裡針鑰錢鐵銖銀鋪鏈銷鎖錯鍵長門閉問閒間闊韻頁項順須預領頻題顏額風飾馬驗鳥齊齡龍';

/** Words that have another name there, or a sign that stands for two. */
const WORDS: [simplified: string, traditional: string][] = [
  ['标签', '標籤'],
  ['复制', '複製'],
  ['制造', '製造'],
  ['关系', '關係'],
  ['联系', '聯繫'],
  ['设置', '設定'],
  ['保存', '儲存'],
  ['打印', '列印'],
  ['短信', '簡訊'],
  ['默认', '預設'],
  ['账户', '帳戶'],
  ['登录', '登入'],
  ['服务器', '伺服器'],
  ['网络', '網路'],
  ['信息', '訊息'],
  ['搜索', '搜尋'],
];

const SIGNS = new Map([...SIMPLIFIED].map((sign, place) => [sign, TRADITIONAL[place]]));

/** One of the server's own texts in traditional signs. */
export const traditional = (text: string) =>
  WORDS.reduce((said, [simplified, other]) => said.replaceAll(simplified, other), text).replace(
    /./gu,
    (sign) => SIGNS.get(sign) ?? sign,
  );
