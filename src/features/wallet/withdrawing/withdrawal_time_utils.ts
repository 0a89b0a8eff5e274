const hour = 3_600_000;
const day = 24 * hour;

/** The clock of the service's region, whatever the phone's own is; read it with the UTC getters. */
const inChina = (now: number) => new Date(now + 8 * hour);

/** The hours in which money goes out to the NX wallet: from ten in the morning until two at night. */
export const WithdrawalTimeUtils = {
  hours: '10:00:00-02:00:00（GMT+8）',

  isWithinWithdrawalTime(now: number): boolean {
    const time = inChina(now);
    const minutes = time.getUTCHours() * 60 + time.getUTCMinutes();
    return minutes >= 600 || minutes <= 120;
  },

  getNextAvailableTimeMessage(now: number): string {
    if (!this.isWithinWithdrawalTime(now)) return '今日10:00后可提现';
    if (inChina(now).getUTCHours() < 10) return '可提现至今日02:00';
    return `可提现至${inChina(now + day)
      .toISOString()
      .slice(0, 10)} 02:00`;
  },
};
