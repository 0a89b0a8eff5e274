// Pictures with words: the share poster, the levels of the agent programme, the guide to the NX wallet.
import { mark } from './drawings.mjs';
import { painted, shoot, webp } from './studio.mjs';

/**
 * CSS, not SVG: it serves as a background in agentLevels and walletGuide, while the mark brings
 * its own gradient from drawings.mjs.
 */
const red = 'linear-gradient(135deg,#E0312F,#CB2A2C)';

/** The client puts a white square with a QR code at (180, 580) to (620, 1020) of 800 × 1200. */
export async function sharePoster() {
  // The frame spans 150 to 650 across and 550 to 1136 down, so the client's square keeps a margin
  // of 30 at the left, right and top. The 116 pixels left below it hold the caption. Move the
  // frame only together with the square's place in the client. The picture is larger than the page
  // (-30 to 850, -646 to 1254); its inline inset overrides that of .ground, and the page cuts off
  // what hangs over.
  const html = `<style>
      .frame { position: absolute; left: 150px; top: 550px; width: 500px; height: 586px; border-radius: 40px; background: rgb(255 255 255 / .86); box-shadow: 0 24px 70px rgb(120 60 60 / .22) }
      .frame p { position: absolute; inset: auto 0 34px; text-align: center; font-size: 30px; font-weight: 600; color: #202020 }
      .name { position: absolute; left: 56px; top: 44px; display: flex; align-items: center; gap: 26px; color: #3A2430 }
      .name svg { width: 116px; filter: drop-shadow(0 8px 20px rgb(120 40 40 / .25)) }
      .name b { display: block; font-size: 62px; line-height: 74px; font-weight: 700 }
      .name span { font-size: 27px; line-height: 38px }
    </style>
    <img class="ground" src="${await painted('cloud_sail')}" style="inset:-646px auto auto -30px;width:880px;height:1900px;filter:saturate(1.25) contrast(1.1)">
    <div class="name">${mark}<div><b>云帆</b><span>长视频 · 短视频 · 直播 · 社区</span></div></div>
    <div class="frame"><p>扫一扫，和我一起看</p></div>`;
  // Scale 1 keeps one CSS pixel to one pixel of the file, so the client's coordinates hold; the
  // default of 3 would give 2400 × 3600.
  return webp(await shoot(html, { width: 800, height: 1200, scale: 1 }), 84);
}

/**
 * Three people in a row, grey arrows between them and two curves leading back from C, to A and to
 * B. People, arrows and notes are placed by separate numbers, so moving one person means moving
 * the arrows and notes beside them too.
 */
export async function agentLevels() {
  // Each person is a box 84 wide with a face of 56 in its middle: left 130 puts the face at 144 to
  // 200, and top 96 puts its centre at 124, the height of the grey arrows. The colour goes in as
  // --c, which the ring and the badge both read. It is async because painted reads the face from
  // disk.
  const person = async (left, top, face, name, level, color) =>
    `<div class="who" style="left:${left}px;top:${top}px;--c:${color}"><img src="${await painted(`avatars/${face}`)}"><b>${name}</b><span>${level}</span></div>`;
  // The viewBox equals the page, 345 × 200, so path coordinates are CSS pixels. The first grey
  // arrow runs from 99 to 140, and its note, 54 wide from 92, centres on 119 just below it.
  // Positioned parts without a z-index paint in the order written: the board must stay first, or
  // it would cover the rest.
  const html = `<style>
      .board { position: absolute; inset: 0; border-radius: 14px; background: linear-gradient(160deg, #FFF6E6, #FFE9DF) }
      .who { position: absolute; width: 84px; text-align: center; color: #202020 }
      .who img { display: block; width: 56px; height: 56px; margin: 0 auto; border-radius: 50%; border: 2.5px solid var(--c) }
      .who b { position: absolute; left: 55px; top: 38px; width: 20px; height: 20px; border-radius: 50%; background: var(--c); color: #fff; font-size: 12px; line-height: 20px }
      .who span { display: block; margin-top: 5px; font-size: 12px; line-height: 18px; font-weight: 600 }
      .note { position: absolute; text-align: center; font-size: 11px; line-height: 16px; color: #6F5A50 }
      .gain { padding: 2px 10px; border-radius: 10px; background: ${red}; color: #fff; font-weight: 600 }
    </style>
    <div class="board"></div>
    <svg class="ground" viewBox="0 0 345 200" fill="none" stroke-linecap="round" stroke-linejoin="round" stroke-width="1.8">
      <path d="M99 124h41m-5-4.500 5 4.500-5 4.500M205 124h41m-5-4.500 5 4.500-5 4.500" stroke="#B59A8C"/>
      <path d="M288 88C270 34 78 34 58 86m-3.500-6.500L58 86l6.500-3.500" stroke="#D9363A" stroke-dasharray="none"/>
      <path d="M280 90c-14-26-82-28-98-2m-.5-7 .5 7 6.500-2" stroke="#E29A00"/>
    </svg>
    ${await person(15, 96, 3, 'A', '钻石代理', '#2E86E6')}${await person(130, 96, 2, 'B', '普通代理', '#12A37F')}${await person(246, 96, 5, 'C', '开通会员', '#9160E0')}
    <div class="note" style="left:92px;width:54px;top:128px">邀请</div><div class="note" style="left:198px;width:54px;top:128px">邀请</div>
    <div class="note gain" style="left:124px;top:36px">级差收益</div><div class="note gain" style="left:204px;top:61px;background:#B87500">直推收益</div>`;
  // The default scale of 3 makes this 1035 × 600 pixels.
  return webp(await shoot(html, { width: 345, height: 200 }), 88);
}

export async function walletGuide() {
  // `picture` is HTML whose top elements become the flex items of .demo. Plain ones share a row
  // equally; one with `wide` takes the full width and so wraps onto a row of its own. In step 1
  // the three amounts stand side by side and the pay button fills the row below.
  const step = (number, title, text, picture) =>
    `<section><h2><i>${number}</i>${title}</h2><p>${text}</p><div class="demo">${picture}</div></section>`;
  // The negative margin pulls the first card 22 pixels up over the header, to 126. `main` needs
  // its position: without one it would be painted beneath the positioned header. The `font`
  // shorthand on `h2 i` also undoes the italics of that element. `.soft.here` is more specific
  // than `.here`, so in step 3 the outline stays while the words turn grey and lose their weight.
  const html = `<style>
      body { background: #F5F5F5; color: #202020 }
      header { position: relative; height: 148px; padding: 30px 24px; background: ${red}; color: #fff }
      header h1 { font-size: 26px; line-height: 36px; font-weight: 600 }
      header p { margin-top: 6px; font-size: 14px; line-height: 20px; opacity: .92 }
      header svg { position: absolute; right: 22px; top: 30px; width: 58px }
      main { position: relative; margin-top: -22px; padding: 0 12px }
      section { margin-bottom: 12px; padding: 18px 16px 16px; border-radius: 14px; background: #fff; box-shadow: 0 4px 16px rgb(20 24 32 / .05) }
      h2 { display: flex; align-items: center; gap: 10px; font-size: 17px; line-height: 24px; font-weight: 600 }
      h2 i { width: 24px; height: 24px; border-radius: 50%; background: ${red}; color: #fff; font: 600 14px/24px sans-serif; text-align: center }
      section > p { margin: 6px 0 12px 34px; font-size: 14px; line-height: 22px; color: rgb(32 32 32 / .7) }
      .demo { display: flex; flex-wrap: wrap; gap: 10px; align-items: center; padding: 14px; border-radius: 10px; background: #F4F4F4; font-size: 14px; line-height: 20px }
      .demo > * { flex: 1; padding: 12px 6px; border-radius: 10px; background: #fff; text-align: center; white-space: nowrap }
      .demo .here { outline: 2px solid #F04142; color: #C8292B; font-weight: 600 }
      .demo .wide { flex: 0 0 100% }
      .demo .main { background: ${red}; color: #fff; font-weight: 600; border-radius: 22px }
      .demo .soft { border-radius: 22px; border: 1px solid #DADCDB }
      .demo .soft.here { background: #F0F0F0; color: #4A4A4A; font-weight: 400 }
      .demo .left { display: flex; justify-content: space-between; padding: 12px 14px }
      footer { padding: 8px 0 0; text-align: center; font-size: 13px; line-height: 20px; color: #6F6F6F }
    </style>
    <header><h1>NX钱包怎么用</h1><p>无需创建账号，自动绑定</p>${mark}</header>
    <main>
      ${step(1, '选择充值金额', '打开“充值”，选好金额，点“立即支付”。', '<span class="here">¥100</span><span>¥200</span><span>¥300</span><span class="main wide">立即支付 ¥100</span>')}
      ${step(2, '选择NX钱包', '支付方式里，带余额的一项就是NX钱包。', '<span class="here wide left">NX钱包（余额：100元）<b>›</b></span><span class="wide left" style="color:#6F6F6F">其他支付方式<b>›</b></span>')}
      ${step(3, '余额足够：直接充值', '点左边的“确定充值”，金额从NX钱包扣除。', '<span class="soft here">确定充值</span><span class="main">前往NX钱包</span>')}
      ${step(4, '余额不足：先给NX钱包充值', '点“前往NX钱包”，按页面提示充值，返回后再支付一次。', '<span class="soft">取消</span><span class="main">前往NX钱包</span>')}
      ${step(5, '提现到NX钱包', '打开“收益提现”，切换到“NX币提现”，选好金额后提交。', '<span>银行卡提现</span><span class="main" style="border-radius:10px">NX币提现</span>')}
      <footer>图中金额为示例。如有疑问，请联系客服。</footer>
    </main>`;
  // The height is fixed, not measured: text or steps that push the content past 1236 are cut off,
  // so adjust it when the content changes. The file is 3090 pixels high.
  return webp(await shoot(html, { width: 393, height: 1236, scale: 2.5 }), 84);
}
