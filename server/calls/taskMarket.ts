import { taskCategories, taskMarketCalls } from '#contract/taskMarket'
import { accepted } from '../answer'
import { once } from '../rules/money/purchases'
import { approve, barTaker, prove, publishTask, refuse, takeTask } from '../rules/taskMarket/taskMarket'
import {
  ordersOf,
  ordersTaken,
  ownRank,
  publishedTasks,
  taskFor,
  tasksPublished,
  textOf,
  weekRanking,
} from '../rules/taskMarket/taskLists'
import { serve } from '../serve'

export const taskMarket = serve(taskMarketCalls, {
  'task/categorylist': () => ({ data: taskCategories }),
  'task/tasklist': publishedTasks,
  'task/gettask': (context, { task_code }) => taskFor(context, task_code),

  'task/addtask': (context, { purchase_id, ...form }) => {
    once(context, purchase_id, () => publishTask(context, context.user, form))
    return accepted('提交成功，请等待审核')
  },

  'task/claimtasks': (context, { purchase_id, task_code }) => {
    once(context, purchase_id, () => takeTask(context, context.user, task_code))
    return accepted('领取成功')
  },

  'task/mytasklist': (context, { in_out, order_state, ...paging }) => {
    const state = order_state === '' ? undefined : order_state
    return in_out ? tasksPublished(context, state, paging) : ordersTaken(context, state, paging)
  },

  'task/applycomplete': (context, { purchase_id, order_sn, illustrate }) => {
    once(context, purchase_id, () => {
      prove(context, context.user, order_sn, illustrate)
      return order_sn
    })
    return accepted('提交成功')
  },

  'task/gettaskorder': ordersOf,
  'task/taskproof': (context, { order_sn, type }) => textOf(context, order_sn, type),

  'task/black': (context, { order_sn }) => {
    barTaker(context, context.user, order_sn)
    return accepted('已禁止该用户接单')
  },

  'task/refuse': (context, { purchase_id, order_sn, reasons }) => {
    once(context, purchase_id, () => {
      refuse(context, context.user, order_sn, reasons)
      return order_sn
    })
    return accepted('已驳回')
  },

  'task/sureorder': (context, { purchase_id, order_sn }) => {
    once(context, purchase_id, () => {
      approve(context, context.user, order_sn)
      return order_sn
    })
    return accepted('已通过')
  },

  'task/myranking': ownRank,
  'task/ranking': weekRanking,
})
