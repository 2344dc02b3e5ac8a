// Whoever comes with a browser that can't run the app is told so. This file itself has to run in any.
;(function () {
  var hasFailed = false

  function look() {
    var splash = document.querySelector('.splash')
    var isStarted = document.body && document.body.hasAttribute('data-started')
    if (!splash || document.readyState !== 'complete' || (isStarted && !hasFailed)) return
    splash.className = 'splash failed'
    splash.textContent = '没能打开。请检查网络，再点这里重试；如果还是不行，请更新手机系统，或换一个浏览器。'
    splash.onclick = function () {
      location.reload()
    }
  }

  addEventListener('load', look)
  addEventListener('error', function (event) {
    // Other apps that show this page add scripts of their own.
    if (!/\/assets\//.test(event.filename)) return
    hasFailed = true
    look()
  })
})()
