const REPORT = '#/pages/tiyandianxiaoshouhuizong/tiyandianxiaoshouhuizong'

const sales = Array.from({ length: 5000 }, (_, index) => ({
  大类: '叶菜类',
  小类: '青菜',
  产品编码: 100_000 + index,
  产品名称: `上海青 ${index}`,
  规格: '5斤',
  销售总价: index * 1.37,
  销售单价: 1.37,
  数量: index,
  结算单价: 1.21,
  结算总价: index * 1.21,
  服务费: index * 0.041,
  包邮费: index * 0.023,
  商户: '青禾蔬菜',
}))

/**
 * 5,000 lines of sales: `tableFirstMs` from the tap that asks for them until they can be read,
 * `tableSortMs` from the tap on a title until the largest stands on top.
 */
export async function measure({ address, newPage }) {
  const { page, close } = await newPage('manager')
  await page.goto(address + REPORT, { waitUntil: 'networkidle' })
  // Answered within the page: the network is not what is measured.
  await page.evaluate(
    answers => {
      const replies = answers.map(answer => new Response(answer))
      window.fetch = async () => replies.shift()
    },
    ['[]', JSON.stringify(sales)],
  )
  const query = page.getByRole('button', { name: '查询' })
  await query.tap()
  await page.getByText('无数据').waitFor()
  const figures = {
    tableFirstMs: await drawnAfter(page, query, '上海青 0'),
    tableSortMs: await drawnAfter(page, page.getByText('销售总价'), '上海青 4999'),
  }
  await close()
  return figures
}

async function drawnAfter(page, button, wanted) {
  const drawn = page.evaluate(
    text =>
      new Promise(resolve => {
        const look = start => () =>
          document.querySelector('tbody')?.textContent.includes(text)
            ? setTimeout(() => resolve(performance.now() - start))
            : requestAnimationFrame(look(start))
        addEventListener('click', event => requestAnimationFrame(look(event.timeStamp)), {
          capture: true,
          once: true,
        })
      }),
    wanted,
  )
  await button.tap()
  return Math.round(await drawn)
}
